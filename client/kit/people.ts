/** Names are kept in capitals. Initials stay so: "RK SHARMA" reads "RK Sharma". */
export const personName = (name: string | null = '') =>
  name && name === name.toUpperCase()
    ? name.replace(/\p{L}+/gu, (word) =>
        /[AEIOUY]/.test(word) ? word[0] + word.slice(1).toLowerCase() : word,
      )
    : (name ?? '');
