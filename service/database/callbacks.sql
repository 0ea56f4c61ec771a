-- What providers reported about the end of orders, for the scheduled check. Many say it only once.

CREATE TABLE IF NOT EXISTS callback_claims (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  order_id VARCHAR(40) NOT NULL,
  api_id INT UNSIGNED NOT NULL,
  state VARCHAR(10) NOT NULL,
  opid VARCHAR(60) NOT NULL DEFAULT '',
  message VARCHAR(200) NOT NULL DEFAULT '',
  said TEXT NOT NULL DEFAULT '',
  received_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  KEY idx_cc_order (order_id),
  KEY idx_cc_received (received_at)
) ENGINE=InnoDB;

-- Nearly all claims say "success", and the scheduled check wants the others.
ALTER TABLE callback_claims ADD KEY IF NOT EXISTS idx_cc_state (state);
