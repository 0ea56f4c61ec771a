-- Fetched bills until they are paid, and every call to the biller catalogue's provider.

CREATE TABLE IF NOT EXISTS api_bill_cache (
  token CHAR(40) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  user_id INT UNSIGNED NOT NULL,
  payload MEDIUMTEXT NOT NULL,
  expires_at DATETIME NOT NULL,
  PRIMARY KEY (token),
  KEY idx_user (user_id)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS mk_log (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  endpoint VARCHAR(40) NOT NULL,
  order_id VARCHAR(60) NOT NULL DEFAULT '',
  url VARCHAR(500) NOT NULL DEFAULT '',
  auth TEXT NOT NULL DEFAULT '',
  plain_request MEDIUMTEXT NULL,
  encrypted_request MEDIUMTEXT NULL,
  response MEDIUMTEXT NULL,
  http_code SMALLINT NOT NULL DEFAULT 0,
  error TEXT NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  KEY idx_mk_order (order_id, endpoint, id),
  KEY idx_mk_endpoint (endpoint, id)
) ENGINE=InnoDB;
