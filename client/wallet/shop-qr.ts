const UPI_ID = /^[\w.-]{2,64}@[a-z][a-z\d.-]{1,30}$/i;

export type ShopQr = { id: string; name: string; amount: string; note: string };

const isUpiId = (id: string) => UPI_ID.test(id.trim());

/** "150.00"; empty when the payer is to choose. */
export function fixedAmount(typed: string): string {
  const amount = Number(typed);
  return amount >= 0.005 ? amount.toFixed(2) : '';
}

/** Half of a character, left where a field cut it, cannot be encoded. */
const encoded = (text: string) => encodeURIComponent(text.replace(/\p{Surrogate}/gu, ''));

/** The link that every UPI app reads; empty without a valid id. Apps would show a "+" as it stands. */
export function upiLink({ id, name, amount, note }: ShopQr): string {
  if (!isUpiId(id)) return '';
  const members = {
    pa: id.trim(),
    pn: name.trim() || 'Shop',
    cu: 'INR',
    am: fixedAmount(amount),
    tn: note.trim().slice(0, 40),
  };
  const query = Object.entries(members)
    .filter(([, value]) => value)
    .map(([key, value]) => `${key}=${encoded(value)}`);
  return `upi://pay?${query.join('&')}`;
}
