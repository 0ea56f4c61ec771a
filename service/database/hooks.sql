-- Every call of a provider's webhook, and our reply.

CREATE TABLE IF NOT EXISTS api_hook_log (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  created_at DATETIME NOT NULL,
  hook VARCHAR(30) NOT NULL DEFAULT '',
  ip VARCHAR(45) NOT NULL DEFAULT '',
  agent_id VARCHAR(60) NOT NULL DEFAULT '',
  order_id VARCHAR(80) NOT NULL DEFAULT '',
  ref_id VARCHAR(80) NOT NULL DEFAULT '',
  amount DECIMAL(12,2) NOT NULL DEFAULT 0,
  ok TINYINT(1) NULL,
  message VARCHAR(160) NOT NULL DEFAULT '',
  request TEXT NULL,
  response TEXT NULL,
  PRIMARY KEY (id),
  KEY idx_hl_created (created_at),
  KEY idx_hl_order (order_id)
) ENGINE=InnoDB;
