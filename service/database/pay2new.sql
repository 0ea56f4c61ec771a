-- Every call to Pay2New, and the QR codes that it made for top-ups.

CREATE TABLE IF NOT EXISTS p2n_log (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  username VARCHAR(80) NULL,
  path VARCHAR(80) NOT NULL,
  http_code INT NOT NULL DEFAULT 0,
  request TEXT NULL,
  response TEXT NULL,
  created_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  KEY idx_p2l_created (created_at)
) ENGINE=InnoDB;

-- A report only: the money moves through the top-up's row in the ledger.
CREATE TABLE IF NOT EXISTS p2n_topups (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(80) NOT NULL,
  request_id VARCHAR(60) NOT NULL,
  p2n_order_id VARCHAR(80) NULL,
  amount DECIMAL(12,2) NOT NULL,
  customer_mobile VARCHAR(15) NOT NULL DEFAULT '',
  pool DECIMAL(12,2) NOT NULL DEFAULT 0,
  status VARCHAR(20) NOT NULL DEFAULT 'Pending',
  remark VARCHAR(255) NULL,
  expires_at DATETIME NULL,
  created_at DATETIME NOT NULL,
  updated_at DATETIME NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_p2t_request (request_id),
  KEY idx_p2t_user (user_id, created_at),
  KEY idx_p2t_status (status, created_at),
  KEY idx_p2t_created (created_at)
) ENGINE=InnoDB;
