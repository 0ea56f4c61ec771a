-- PAN applications and searches, and the papers that were replaced in them.

CREATE TABLE IF NOT EXISTS ekycpancard (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  web_url VARCHAR(255) NOT NULL DEFAULT '',
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(100) NOT NULL,
  date_time DATETIME NOT NULL,
  order_id VARCHAR(60) NOT NULL,
  type VARCHAR(20) NOT NULL DEFAULT 'P',
  name VARCHAR(255) NOT NULL,
  dob VARCHAR(30) NOT NULL DEFAULT '',
  gender VARCHAR(20) NOT NULL DEFAULT '',
  mobile VARCHAR(15) NOT NULL,
  email VARCHAR(254) NOT NULL DEFAULT '',
  amount DECIMAL(12,2) NOT NULL,
  old_balance DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  new_balance DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  status VARCHAR(20) NOT NULL DEFAULT 'Pending',
  redirect_page VARCHAR(500) NOT NULL DEFAULT '',
  is_prime TINYINT UNSIGNED NOT NULL DEFAULT 0,
  response MEDIUMTEXT NULL,
  ref_id VARCHAR(255) NOT NULL DEFAULT '',
  remark TEXT NOT NULL DEFAULT '',
  encrypted_data TEXT NOT NULL DEFAULT '',
  redirect_url TEXT NOT NULL DEFAULT '',
  ack_no VARCHAR(255) NOT NULL DEFAULT '',
  apipartner_order_id VARCHAR(64) CHARACTER SET ascii COLLATE ascii_bin NOT NULL DEFAULT '',
  PRIMARY KEY (id),
  UNIQUE KEY uq_ek_order (order_id),
  KEY idx_ek_user_date (user_id, date_time),
  KEY idx_ek_status_date (status, date_time),
  KEY idx_ek_date (date_time),
  KEY idx_ek_partner_order (apipartner_order_id)
) ENGINE=InnoDB;

ALTER TABLE ekycpancard ADD COLUMN IF NOT EXISTS ours TINYINT UNSIGNED NULL;

CREATE TABLE IF NOT EXISTS findpan (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  order_id VARCHAR(60) NOT NULL,
  date_time DATETIME NOT NULL,
  amount DECIMAL(12,2) NOT NULL,
  uid VARCHAR(12) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  dob VARCHAR(30) NOT NULL,
  name VARCHAR(255) NOT NULL,
  remark TEXT NOT NULL DEFAULT '',
  status VARCHAR(20) NOT NULL DEFAULT 'Pending',
  pan VARCHAR(40) NOT NULL DEFAULT '',
  logs MEDIUMTEXT NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_fp_order (order_id),
  KEY idx_fp_user_date (user_id, date_time),
  KEY idx_fp_uid_date (uid, date_time),
  KEY idx_fp_status_date (status, date_time),
  KEY idx_fp_date (date_time)
) ENGINE=InnoDB;

ALTER TABLE findpan ADD COLUMN IF NOT EXISTS ours TINYINT UNSIGNED NULL;

CREATE TABLE IF NOT EXISTS pancard (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(100) NOT NULL,
  type VARCHAR(10) NOT NULL DEFAULT '49A',
  mode CHAR(1) NOT NULL DEFAULT 'P',
  order_id VARCHAR(60) NOT NULL,
  txn_id VARCHAR(255) NOT NULL DEFAULT '',
  pay_ref_no VARCHAR(255) NOT NULL DEFAULT '',
  application_no VARCHAR(255) NOT NULL DEFAULT '',
  name VARCHAR(800) NOT NULL,
  dob VARCHAR(30) NOT NULL DEFAULT '',
  amount DECIMAL(12,2) NOT NULL,
  old_balance DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  new_balance DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  request_log MEDIUMTEXT NOT NULL,
  response_log MEDIUMTEXT NULL,
  created_at DATETIME NOT NULL,
  refund TINYINT NOT NULL DEFAULT 0,
  status VARCHAR(20) NOT NULL DEFAULT 'Pending',
  remark TEXT NOT NULL DEFAULT '',
  PRIMARY KEY (id),
  UNIQUE KEY uq_pa_order (order_id),
  KEY idx_pa_user_date (user_id, created_at),
  KEY idx_pa_status_date (status, created_at),
  KEY idx_pa_date (created_at)
) ENGINE=InnoDB;

ALTER TABLE pancard ADD COLUMN IF NOT EXISTS ours TINYINT UNSIGNED NULL;

CREATE TABLE IF NOT EXISTS paam_docs_history (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  order_id VARCHAR(30) NOT NULL,
  documents MEDIUMTEXT NULL,
  replaced_by INT UNSIGNED NOT NULL DEFAULT 0,
  replaced_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  KEY idx_order (order_id)
) ENGINE=InnoDB;
