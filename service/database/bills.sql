-- Fetched bills until they are paid, every call to MobiKwik, and its catalogue of billers.

CREATE TABLE IF NOT EXISTS api_bill_cache (
  token CHAR(40) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  user_id INT UNSIGNED NOT NULL,
  payload MEDIUMTEXT NOT NULL,
  expires_at DATETIME NOT NULL,
  PRIMARY KEY (token),
  KEY idx_user (user_id)
) ENGINE=InnoDB;

ALTER TABLE api_bill_cache ADD KEY IF NOT EXISTS idx_bc_expires (expires_at);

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

-- Old calls are forgotten.
ALTER TABLE mk_log ADD KEY IF NOT EXISTS idx_mk_created (created_at);

-- The catalogue. A sheet writes the columns down to needs_review; those below are the administrator's.
CREATE TABLE IF NOT EXISTS mkb_billers (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  op_id VARCHAR(20) NOT NULL,
  variant VARCHAR(40) NOT NULL DEFAULT '',
  name VARCHAR(160) NOT NULL DEFAULT '',
  biller_id VARCHAR(40) NOT NULL DEFAULT '',
  category VARCHAR(80) NOT NULL DEFAULT '',
  bbps TINYINT NOT NULL DEFAULT 0,
  fetch_req VARCHAR(20) NOT NULL DEFAULT '',
  adhoc TINYINT NOT NULL DEFAULT 0,
  exactness VARCHAR(30) NOT NULL DEFAULT '',
  channel VARCHAR(20) NOT NULL DEFAULT '',
  channel_limits VARCHAR(255) NOT NULL DEFAULT '',
  pay_modes VARCHAR(255) NOT NULL DEFAULT '',
  mode_limits TEXT NOT NULL DEFAULT '',
  params MEDIUMTEXT NOT NULL DEFAULT '[]',
  sheet_hash CHAR(32) NOT NULL DEFAULT '',
  in_sheet TINYINT NOT NULL DEFAULT 1,
  needs_review TINYINT NOT NULL DEFAULT 0,
  active TINYINT NOT NULL DEFAULT 0,
  label VARCHAR(160) NOT NULL DEFAULT '',
  min_amt DECIMAL(12,2) NULL,
  max_amt DECIMAL(12,2) NULL,
  comm_type VARCHAR(8) NOT NULL DEFAULT '',
  comm_rate DECIMAL(9,3) NULL,
  min_txn DECIMAL(12,2) NULL,
  cust_type VARCHAR(8) NOT NULL DEFAULT 'none',
  cust_rate DECIMAL(9,3) NOT NULL DEFAULT 0,
  link_operator VARCHAR(40) NOT NULL DEFAULT '',
  note VARCHAR(255) NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  updated_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_mkb_biller (op_id, variant),
  KEY idx_mkb_on_sale (category, active, needs_review, in_sheet, name, label),
  KEY idx_mkb_name (name)
) ENGINE=InnoDB;

-- An older table knows one biller for each OpId, under a key of whatever name.
ALTER TABLE mkb_billers ADD COLUMN IF NOT EXISTS variant VARCHAR(40) NOT NULL DEFAULT '' AFTER op_id;
SET @widen_key = (
  SELECT CONCAT('ALTER TABLE mkb_billers DROP KEY `', index_name, '`, ADD UNIQUE KEY uq_mkb_biller (op_id, variant)')
  FROM information_schema.statistics
  WHERE table_schema = DATABASE() AND table_name = 'mkb_billers' AND non_unique = 0
  GROUP BY index_name HAVING GROUP_CONCAT(column_name) = 'op_id' LIMIT 1
);
EXECUTE IMMEDIATE COALESCE(@widen_key, 'DO 0');

CREATE TABLE IF NOT EXISTS mkb_categories (
  name VARCHAR(80) NOT NULL,
  label VARCHAR(80) NOT NULL DEFAULT '',
  active TINYINT NOT NULL DEFAULT 0,
  sort INT NOT NULL DEFAULT 100,
  PRIMARY KEY (name)
) ENGINE=InnoDB;

-- What a customer picks from, as JSON: [{"v": the value sent, "t": the text shown}].
CREATE TABLE IF NOT EXISTS mkb_lists (
  name VARCHAR(100) NOT NULL,
  items MEDIUMTEXT NOT NULL,
  n INT NOT NULL DEFAULT 0,
  updated_at DATETIME NOT NULL,
  PRIMARY KEY (name)
) ENGINE=InnoDB;
