-- Gift cards: what Hubble sells, who earns what of it, and the orders.

-- Settings of the room. Keys, tokens and the webhook's secret are sealed.
CREATE TABLE IF NOT EXISTS hubble_kv (
  k VARCHAR(30) NOT NULL,
  v LONGTEXT NULL,
  PRIMARY KEY (k)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS hubble_log (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  created_at DATETIME NOT NULL,
  label VARCHAR(30) NOT NULL,
  method VARCHAR(6) NOT NULL,
  url VARCHAR(255) NOT NULL,
  http_code SMALLINT NOT NULL DEFAULT 0,
  request TEXT NULL,
  response TEXT NULL,
  PRIMARY KEY (id),
  KEY idx_hbl_created (created_at, http_code)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS hubble_test_orders (
  reference_id VARCHAR(40) NOT NULL,
  order_id VARCHAR(40) NOT NULL DEFAULT '',
  brand VARCHAR(40) NOT NULL,
  amount DECIMAL(10,2) NOT NULL,
  status VARCHAR(20) NOT NULL,
  note VARCHAR(255) NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  updated_at DATETIME NULL,
  PRIMARY KEY (reference_id)
) ENGINE=InnoDB;

-- A picture's file is empty until it was fetched, and "-" when that failed.
CREATE TABLE IF NOT EXISTS hubble_brands (
  id VARCHAR(40) NOT NULL,
  title VARCHAR(150) NOT NULL,
  status VARCHAR(12) NOT NULL DEFAULT 'INACTIVE',
  listed TINYINT NOT NULL DEFAULT 1,
  categories TEXT NULL,
  tags TEXT NULL,
  descr LONGTEXT NULL,
  denom_type VARCHAR(12) NOT NULL DEFAULT '',
  card_type VARCHAR(30) NOT NULL DEFAULT '',
  redemption VARCHAR(20) NOT NULL DEFAULT '',
  amounts TEXT NULL,
  tnc_short LONGTEXT NULL,
  tnc_full LONGTEXT NULL,
  howto LONGTEXT NULL,
  store_url VARCHAR(500) NULL,
  can_balance TINYINT NOT NULL DEFAULT 0,
  expiry_months SMALLINT NULL,
  thumb_src VARCHAR(600) NOT NULL DEFAULT '',
  logo_src VARCHAR(600) NOT NULL DEFAULT '',
  icon_src VARCHAR(600) NOT NULL DEFAULT '',
  thumb_file VARCHAR(80) NOT NULL DEFAULT '',
  logo_file VARCHAR(80) NOT NULL DEFAULT '',
  icon_file VARCHAR(80) NOT NULL DEFAULT '',
  enabled TINYINT NOT NULL DEFAULT 0,
  discount_pct DECIMAL(6,2) NULL,
  hubble_pct DECIMAL(6,2) NULL,
  raw LONGTEXT NULL,
  created_at DATETIME NOT NULL,
  synced_at DATETIME NULL,
  PRIMARY KEY (id),
  KEY idx_hb_status (status, enabled)
) ENGINE=InnoDB;

-- What the catalogue of an older release lacks.
ALTER TABLE hubble_brands
  ADD COLUMN IF NOT EXISTS icon_src VARCHAR(600) NOT NULL DEFAULT '',
  ADD COLUMN IF NOT EXISTS icon_file VARCHAR(80) NOT NULL DEFAULT '',
  ADD COLUMN IF NOT EXISTS hubble_pct DECIMAL(6,2) NULL,
  ADD COLUMN IF NOT EXISTS raw LONGTEXT NULL;

-- What a brand gave before an announced discount took its place, 0 for nothing. The catalogue doesn't tell it of all.
ALTER TABLE hubble_brands ADD COLUMN IF NOT EXISTS usual_pct DECIMAL(6,2) NULL;

-- Who may buy a brand, or with "*" any gift card. Where nobody is listed, everybody may.
CREATE TABLE IF NOT EXISTS hubble_access (
  brand_id VARCHAR(40) NOT NULL,
  user_id INT UNSIGNED NOT NULL,
  added_at DATETIME NOT NULL,
  PRIMARY KEY (brand_id, user_id),
  KEY idx_ha_user (user_id)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS hubble_discounts (
  brand_id VARCHAR(40) NOT NULL,
  valid_from DATE NOT NULL,
  valid_to DATE NULL,
  pct DECIMAL(6,2) NOT NULL,
  received_at DATETIME NOT NULL,
  PRIMARY KEY (brand_id, valid_from)
) ENGINE=InnoDB;

-- Its brand is off sale until the catalogue has been read again.
ALTER TABLE hubble_discounts ADD COLUMN IF NOT EXISTS is_over TINYINT UNSIGNED NOT NULL DEFAULT 0;

CREATE TABLE IF NOT EXISTS hubble_rates (
  scope VARCHAR(6) NOT NULL,
  skey VARCHAR(60) NOT NULL DEFAULT '',
  plan VARCHAR(60) NOT NULL,
  rtype VARCHAR(20) NOT NULL,
  val DECIMAL(10,2) NOT NULL,
  updated_at DATETIME NOT NULL,
  PRIMARY KEY (scope, skey, plan)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS gift_orders (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  order_id VARCHAR(30) NOT NULL,
  req_id VARCHAR(40) NULL,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(100) NOT NULL,
  brand_id VARCHAR(40) NOT NULL,
  brand_title VARCHAR(150) NOT NULL,
  lines_json TEXT NOT NULL,
  qty INT NOT NULL,
  face DECIMAL(12,2) NOT NULL,
  debit DECIMAL(12,2) NOT NULL,
  earn DECIMAL(12,2) NOT NULL DEFAULT 0,
  pool DECIMAL(12,2) NOT NULL DEFAULT 0,
  credits_json TEXT NULL,
  status VARCHAR(12) NOT NULL DEFAULT 'sending',
  hubble_id VARCHAR(40) NOT NULL DEFAULT '',
  note VARCHAR(255) NOT NULL DEFAULT '',
  vouchers LONGTEXT NULL,
  checks SMALLINT NOT NULL DEFAULT 0,
  created_at DATETIME NOT NULL,
  updated_at DATETIME NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_go_order (order_id),
  UNIQUE KEY uq_go_request (user_id, req_id),
  KEY idx_go_status_sums (status, created_at, face, debit, earn, pool),
  KEY idx_go_user_sums (user_id, created_at, id, status, face, earn),
  KEY idx_go_username (username, created_at),
  KEY idx_go_created (created_at),
  KEY idx_go_hubble (hubble_id)
) ENGINE=InnoDB;

-- An older release wrote "" for no request id, which its unique key allows a buyer only once.
ALTER TABLE gift_orders MODIFY req_id VARCHAR(40) NULL;

-- When Hubble was asked about it last; `updated_at` tells when something was learnt.
ALTER TABLE gift_orders ADD COLUMN IF NOT EXISTS asked_at DATETIME NULL;
