-- Shop and earn: the stores of two affiliate networks, our visits to them, and the sales that came of these.

CREATE TABLE IF NOT EXISTS cl_kv (
  k VARCHAR(30) NOT NULL,
  v TEXT NULL,
  PRIMARY KEY (k)
) ENGINE=InnoDB;

-- A network's read never writes the office's columns: active, user_pct, cb_text, sort, share_ok.
CREATE TABLE IF NOT EXISTS cl_campaigns (
  id INT UNSIGNED NOT NULL,
  name VARCHAR(120) NOT NULL,
  url VARCHAR(300) NOT NULL DEFAULT '',
  domain VARCHAR(120) NOT NULL DEFAULT '',
  image VARCHAR(400) NOT NULL DEFAULT '',
  category VARCHAR(80) NOT NULL DEFAULT '',
  campaign_type VARCHAR(20) NOT NULL DEFAULT '',
  payout_type VARCHAR(30) NOT NULL DEFAULT '',
  payout VARCHAR(20) NOT NULL DEFAULT '',
  access_status VARCHAR(20) NOT NULL DEFAULT '',
  cashback_ok TINYINT NOT NULL DEFAULT 0,
  deeplink_ok TINYINT NOT NULL DEFAULT 0,
  in_api TINYINT NOT NULL DEFAULT 1,
  active TINYINT NOT NULL DEFAULT 0,
  user_pct DECIMAL(5,2) NULL,
  cb_text VARCHAR(80) NOT NULL DEFAULT '',
  sort INT NOT NULL DEFAULT 0,
  updated_at DATETIME NULL,
  share_ok TINYINT NOT NULL DEFAULT 1,
  PRIMARY KEY (id),
  KEY k_active (active),
  KEY k_name (name),
  KEY k_domain (domain)
) ENGINE=InnoDB;

ALTER TABLE cl_campaigns ADD COLUMN IF NOT EXISTS share_ok TINYINT NOT NULL DEFAULT 1;

CREATE TABLE IF NOT EXISTS cl_clicks (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  campaign_id INT UNSIGNED NOT NULL,
  target VARCHAR(500) NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  KEY k_user_day (user_id, created_at),
  KEY k_day (created_at, campaign_id, user_id),
  KEY k_camp (campaign_id)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS cl_shares (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  code CHAR(8) NOT NULL,
  user_id INT UNSIGNED NOT NULL,
  campaign_id INT UNSIGNED NOT NULL,
  target VARCHAR(500) NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  hits INT UNSIGNED NOT NULL DEFAULT 0,
  last_at DATETIME NULL,
  PRIMARY KEY (id),
  UNIQUE KEY u_code (code),
  UNIQUE KEY u_link (user_id, campaign_id, target)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS cl_share_clicks (
  click_id INT UNSIGNED NOT NULL,
  share_id INT UNSIGNED NOT NULL,
  PRIMARY KEY (click_id),
  KEY k_share (share_id)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS cl_share_block (
  user_id INT UNSIGNED NOT NULL,
  reason VARCHAR(120) NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  PRIMARY KEY (user_id)
) ENGINE=InnoDB;

-- credited: 0 not settled, 1 the buyer was paid, 2 settled without paying him.
CREATE TABLE IF NOT EXISTS cl_txn (
  id BIGINT UNSIGNED NOT NULL,
  campaign_id INT UNSIGNED NOT NULL DEFAULT 0,
  campaign_name VARCHAR(120) NOT NULL DEFAULT '',
  txn_date DATE NULL,
  status VARCHAR(20) NOT NULL DEFAULT '',
  sale_amount DECIMAL(12,2) NULL,
  commission DECIMAL(12,2) NULL,
  order_ref VARCHAR(80) NOT NULL DEFAULT '',
  sub_id VARCHAR(60) NOT NULL DEFAULT '',
  click_id INT UNSIGNED NULL,
  user_id INT UNSIGNED NULL,
  user_pct DECIMAL(5,2) NULL,
  share DECIMAL(12,2) NULL,
  credited TINYINT NOT NULL DEFAULT 0,
  credited_at DATETIME NULL,
  updated_at DATETIME NULL,
  seen_at DATETIME NOT NULL,
  ready_at DATETIME NULL,
  PRIMARY KEY (id),
  KEY k_user (user_id),
  KEY k_status (status, credited),
  KEY k_click (click_id),
  KEY k_camp (campaign_id),
  KEY k_seen (seen_at),
  KEY k_day (txn_date)
) ENGINE=InnoDB;

ALTER TABLE cl_txn ADD COLUMN IF NOT EXISTS ready_at DATETIME NULL;

-- What those above the buyer were paid.
CREATE TABLE IF NOT EXISTS cl_up (
  txn_id BIGINT UNSIGNED NOT NULL,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(60) NOT NULL,
  role VARCHAR(20) NOT NULL,
  from_user VARCHAR(60) NOT NULL,
  pct DECIMAL(5,2) NOT NULL,
  amount DECIMAL(12,2) NOT NULL,
  credited_at DATETIME NOT NULL,
  PRIMARY KEY (txn_id, user_id),
  KEY k_user_day (user_id, credited_at, amount)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS vc_links (
  campaign_id INT UNSIGNED NOT NULL,
  link VARCHAR(700) NOT NULL DEFAULT '',
  PRIMARY KEY (campaign_id)
) ENGINE=InnoDB;

-- vCommission names a sale by a text. Its number here never meets one of Cuelinks.
CREATE TABLE IF NOT EXISTS vc_ids (
  id BIGINT UNSIGNED NOT NULL AUTO_INCREMENT,
  oid VARCHAR(60) NOT NULL,
  PRIMARY KEY (id),
  UNIQUE KEY u_oid (oid)
) ENGINE=InnoDB AUTO_INCREMENT=5000000000;

CREATE TABLE IF NOT EXISTS vc_deals (
  id VARCHAR(60) NOT NULL,
  campaign_id INT UNSIGNED NOT NULL DEFAULT 0,
  name VARCHAR(255) NOT NULL DEFAULT '',
  descr VARCHAR(600) NOT NULL DEFAULT '',
  created DATETIME NULL,
  seen_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  KEY k_camp (campaign_id)
) ENGINE=InnoDB;
