/** What a published file is saved as: its title, with the ending that its address has. */
export function savedName(title: string, address: string): string {
  const ending = /\.[a-z\d]{2,5}$/i.exec(address.split(/[?#]/)[0]!)?.[0].toLowerCase() ?? '';
  const name = title.replace(/[^\w. -]/g, '').trim() || 'file';
  return name.toLowerCase().endsWith(ending) ? name : name + ending;
}
