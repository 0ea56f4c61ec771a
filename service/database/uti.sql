-- Orders of UTI tokens.

CREATE TABLE IF NOT EXISTS couponreq (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  web_url VARCHAR(255) NOT NULL DEFAULT '',
  order_id VARCHAR(60) NOT NULL,
  user VARCHAR(100) NOT NULL,
  vle_id VARCHAR(60) NOT NULL,
  vle_name VARCHAR(255) NOT NULL DEFAULT '',
  type VARCHAR(20) NOT NULL DEFAULT 'p-coupon',
  qty INT UNSIGNED NOT NULL,
  rate DECIMAL(12,2) NOT NULL,
  amount DECIMAL(12,2) NOT NULL,
  old_bal DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  new_bal DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  date_time DATETIME NOT NULL,
  status VARCHAR(20) NOT NULL DEFAULT 'pending',
  remark TEXT NOT NULL DEFAULT '',
  ref_id VARCHAR(255) NOT NULL DEFAULT '',
  coupon_buy_log MEDIUMTEXT NOT NULL DEFAULT '',
  PRIMARY KEY (id),
  UNIQUE KEY uq_cr_order (order_id),
  KEY idx_cr_user_date (user, date_time),
  KEY idx_cr_status_date (status, date_time),
  KEY idx_cr_date (date_time)
) ENGINE=InnoDB;

ALTER TABLE couponreq ADD COLUMN IF NOT EXISTS ours TINYINT UNSIGNED NULL;
