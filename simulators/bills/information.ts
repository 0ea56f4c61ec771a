/*
 * Simulates a service that tells what is due on a bill. After path and credentials are checked,
 * the account number decides through bill_of whether there is a bill, and the biller's code
 * decides the amount. Nothing is stored.
 */
import type { Simulator } from '../company.ts';
import { json, type Visit } from '../visit.ts';
import { bill_of } from './accounts.ts';

/** By the beginning of a biller's code, which is its category. */
function owed(code: string): string {
  if (code.startsWith('FASTAG')) return '0';
  return /^(LPG|INSURANCE)/.test(code) ? '900.00' : '450.00';
}

function answer({ path, fields, choice }: Visit) {
  // The defaults keep a call without these fields from breaking the string methods used later: an
  // empty number still gets a bill, and an empty code owes 450.00.
  const { username, token, number = '', operator_code = '' } = fields;
  if (!path.endsWith('api/billinfo')) return json({ status: 0, message: 'No such service' }, 404);
  if (username !== 'demo' || token !== 'demo') return json({ status: 0, message: 'Invalid credentials' });
  const bill = bill_of(number);
  if (!bill || choice === 'refused') return json({ status: 0, message: 'No bill is due for this account' });
  return json({
    status: 1,
    message: 'Bill fetched successfully.',
    bill: {
      customer_name: bill.name,
      amount: owed(operator_code),
      due_date: bill.due,
      bill_date: bill.issued,
      billNumber: `B${number.slice(-6)}`,
    },
  });
}

export const bill_information: Simulator = () => ({
  name: 'bills',
  label: 'Bill information',
  serves: 'Bills, what is due',
  answer,
  guide: [
    ['… 90', 'has no bill'],
    ['others', 'owe ₹450; LPG and insurance ₹900, FASTag nothing'],
  ],
});
