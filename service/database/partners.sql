-- From where partners may call, every order id they ever sent, and the PSA agents that they made.

CREATE TABLE IF NOT EXISTS api_ip (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  ip VARCHAR(45) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_ip_user (user_id, ip)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS partner_orders (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  service VARCHAR(12) NOT NULL,
  partner_order VARCHAR(64) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  order_id VARCHAR(40) NOT NULL,
  fingerprint CHAR(40) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  token CHAR(32) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  created_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_po_partner (user_id, partner_order),
  KEY idx_po_order (order_id, service),
  KEY idx_po_created (created_at)
) ENGINE=InnoDB;

-- When InsPay last made a fresh page for an application.
ALTER TABLE partner_orders ADD COLUMN IF NOT EXISTS page_at DATETIME NULL;

CREATE TABLE IF NOT EXISTS partner_psa (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  order_id VARCHAR(40) NOT NULL,
  vle_id VARCHAR(60) NOT NULL,
  psa_id VARCHAR(60) NULL,
  mobile VARCHAR(15) NOT NULL,
  name VARCHAR(100) NOT NULL,
  email VARCHAR(120) NOT NULL,
  status VARCHAR(12) NOT NULL DEFAULT 'pending',
  fee DECIMAL(10,2) NOT NULL DEFAULT 0.00,
  message VARCHAR(250) NOT NULL DEFAULT '',
  response MEDIUMTEXT NULL,
  created_at DATETIME NOT NULL,
  updated_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_pp_order (order_id),
  KEY idx_pp_user_mobile (user_id, mobile),
  KEY idx_pp_mobile (mobile),
  KEY idx_pp_status (status)
) ENGINE=InnoDB;
