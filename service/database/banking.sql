-- Bank agents with the accounts that they open, and UPI ATM outlets with their withdrawals.

CREATE TABLE IF NOT EXISTS imb_agents (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(80) NOT NULL,
  agent_id VARCHAR(120) NULL,
  status VARCHAR(20) NOT NULL DEFAULT 'pending',
  order_id VARCHAR(60) NULL,
  fee DECIMAL(12,2) NOT NULL DEFAULT 0,
  request_id VARCHAR(160) NULL,
  response LONGTEXT NULL,
  remark VARCHAR(255) NULL,
  created_at DATETIME NOT NULL,
  updated_at DATETIME NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_iag_user (user_id),
  KEY idx_iag_status (status)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS imb_accounts (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(80) NOT NULL,
  order_id VARCHAR(60) NOT NULL,
  request_id VARCHAR(160) NULL,
  account_type VARCHAR(10) NOT NULL DEFAULT '1',
  first_name VARCHAR(120) NOT NULL,
  middle_name VARCHAR(120) NULL,
  last_name VARCHAR(120) NOT NULL,
  email VARCHAR(160) NOT NULL,
  phone VARCHAR(20) NOT NULL,
  pancard VARCHAR(20) NOT NULL,
  pincode VARCHAR(10) NOT NULL,
  price DECIMAL(12,2) NOT NULL,
  old_balance DECIMAL(14,2) NOT NULL DEFAULT 0,
  new_balance DECIMAL(14,2) NOT NULL DEFAULT 0,
  status VARCHAR(20) NOT NULL DEFAULT 'Pending',
  remark VARCHAR(255) NULL,
  redirect_url VARCHAR(500) NULL,
  account_no VARCHAR(40) NULL,
  ifsc VARCHAR(20) NULL,
  cif VARCHAR(40) NULL,
  bank_name VARCHAR(120) NULL,
  branch VARCHAR(255) NULL,
  response LONGTEXT NULL,
  date_time DATETIME NOT NULL,
  updated_at DATETIME NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_iac_order (order_id),
  KEY idx_iac_user_date (user_id, date_time),
  KEY idx_iac_status_date (status, date_time),
  KEY idx_iac_date (date_time),
  KEY idx_iac_pan (pancard)
) ENGINE=InnoDB;

-- A member's own price of one account.
CREATE TABLE IF NOT EXISTS imb_rates (
  user_id INT UNSIGNED NOT NULL,
  price DECIMAL(12,2) NOT NULL,
  updated_at DATETIME NULL,
  PRIMARY KEY (user_id)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS p2n_agents (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(80) NOT NULL,
  outlet_id VARCHAR(60) NULL,
  status VARCHAR(20) NOT NULL DEFAULT 'pending',
  kyc_ok TINYINT NOT NULL DEFAULT 0,
  fee DECIMAL(12,2) NOT NULL DEFAULT 0,
  order_id VARCHAR(60) NULL,
  remark VARCHAR(255) NULL,
  created_at DATETIME NOT NULL,
  updated_at DATETIME NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_p2a_user (user_id)
) ENGINE=InnoDB;

ALTER TABLE p2n_agents
  ADD COLUMN IF NOT EXISTS kyc_state VARCHAR(30) NULL,
  ADD COLUMN IF NOT EXISTS kyc_msg VARCHAR(190) NULL,
  ADD COLUMN IF NOT EXISTS kyc_submitted_at DATETIME NULL,
  ADD COLUMN IF NOT EXISTS kyc_checked_at DATETIME NULL;

CREATE TABLE IF NOT EXISTS p2n_withdrawals (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(80) NOT NULL,
  request_id VARCHAR(60) NOT NULL,
  p2n_order_id VARCHAR(80) NULL,
  amount DECIMAL(12,2) NOT NULL,
  customer_mobile VARCHAR(15) NOT NULL DEFAULT '',
  pool DECIMAL(12,2) NOT NULL DEFAULT 0,
  commission DECIMAL(12,2) NOT NULL DEFAULT 0,
  status VARCHAR(20) NOT NULL DEFAULT 'Pending',
  settled TINYINT NOT NULL DEFAULT 0,
  remark VARCHAR(255) NULL,
  expires_at DATETIME NULL,
  created_at DATETIME NOT NULL,
  updated_at DATETIME NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_p2w_request (request_id),
  KEY idx_p2w_user (user_id, created_at),
  KEY idx_p2w_status (status, created_at),
  KEY idx_p2w_created (created_at)
) ENGINE=InnoDB;

-- The outlet that made the QR: only under it does Pay2New tell whether the customer paid.
ALTER TABLE p2n_withdrawals ADD COLUMN IF NOT EXISTS outlet_id VARCHAR(60) NULL;
