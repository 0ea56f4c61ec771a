-- From where partners may call, and every order id they ever sent.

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
