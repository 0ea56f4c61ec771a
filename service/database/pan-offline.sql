-- NSDL Offline: applications, their files, and what the office replaced in them.

CREATE TABLE IF NOT EXISTS paam_apps (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(80) NOT NULL,
  order_id VARCHAR(30) NOT NULL,
  kind VARCHAR(8) NOT NULL DEFAULT 'new',
  pan_number VARCHAR(12) NULL,
  name VARCHAR(160) NOT NULL,
  mobile VARCHAR(15) NOT NULL,
  aadhaar_tail VARCHAR(4) NULL,
  amount DECIMAL(12,2) NOT NULL,
  old_balance DECIMAL(14,2) NULL,
  new_balance DECIMAL(14,2) NULL,
  status VARCHAR(12) NOT NULL DEFAULT 'Pending',
  ack_no VARCHAR(40) NULL,
  ack_pdf LONGTEXT NULL,
  prefill_url VARCHAR(500) NULL,
  remark VARCHAR(255) NULL,
  request_log LONGTEXT NULL,
  response_log LONGTEXT NULL,
  docs_sent TINYINT NOT NULL DEFAULT 0,
  date_time DATETIME NOT NULL,
  updated_at DATETIME NULL,
  hold TINYINT NOT NULL DEFAULT 0,
  hold_reason VARCHAR(255) NULL,
  hold_count INT NOT NULL DEFAULT 0,
  proc VARCHAR(12) NOT NULL DEFAULT '',
  prefill_dirty TINYINT NOT NULL DEFAULT 0,
  prefill_gen INT NOT NULL DEFAULT 0,
  cost_extra DECIMAL(10,2) NOT NULL DEFAULT 0.00,
  processed_at DATETIME NULL,
  issued_pan VARCHAR(12) NULL,
  issued_at DATETIME NULL,
  issued_by VARCHAR(40) NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_paam_order (order_id),
  KEY idx_paam_user_date (user_id, date_time),
  KEY idx_paam_status_date (status, date_time),
  KEY idx_paam_date (date_time, amount),
  KEY idx_paam_buckets (status, hold, proc, cost_extra)
) ENGINE=InnoDB;

-- An older portal adds these only when it first records a PAN.
ALTER TABLE paam_apps
  ADD COLUMN IF NOT EXISTS issued_pan VARCHAR(12) NULL,
  ADD COLUMN IF NOT EXISTS issued_at DATETIME NULL,
  ADD COLUMN IF NOT EXISTS issued_by VARCHAR(40) NULL;

CREATE TABLE IF NOT EXISTS paam_rates (
  user_id INT UNSIGNED NOT NULL,
  kind VARCHAR(8) NOT NULL DEFAULT 'new',
  price DECIMAL(12,2) NOT NULL,
  updated_at DATETIME NULL,
  PRIMARY KEY (user_id, kind)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS paam_docs (
  order_id VARCHAR(30) NOT NULL,
  photo LONGTEXT NOT NULL DEFAULT '',
  signature LONGTEXT NOT NULL DEFAULT '',
  documents LONGTEXT NOT NULL DEFAULT '',
  updated_at DATETIME NULL,
  PRIMARY KEY (order_id)
) ENGINE=InnoDB;

-- Lets a list say that all three files are there without reading them.
ALTER TABLE paam_docs ADD COLUMN IF NOT EXISTS
  complete TINYINT AS (LENGTH(photo) > 0 AND LENGTH(signature) > 0 AND LENGTH(documents) > 0) STORED;

CREATE TABLE IF NOT EXISTS paam_pic_history (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  order_id VARCHAR(30) NOT NULL,
  which VARCHAR(10) NOT NULL,
  picture LONGTEXT NOT NULL,
  replaced_by INT UNSIGNED NOT NULL DEFAULT 0,
  replaced_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  KEY idx_order (order_id)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS paam_form_history (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  order_id VARCHAR(30) NOT NULL,
  form LONGTEXT NOT NULL,
  changed_by INT UNSIGNED NOT NULL DEFAULT 0,
  changed_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  KEY idx_order (order_id)
) ENGINE=InnoDB;
