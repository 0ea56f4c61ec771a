/** Ten digits are compared by halves. They are still copied, and read out, as one number. */
export const GroupedNumber = ({ number }: { number: string }) => (
  <span translate="no" className="figures">
    {/^\d{10}$/.test(number) ? (
      <>
        {number.slice(0, 5)}
        <span className="ml-[0.3em]">{number.slice(5)}</span>
      </>
    ) : (
      number
    )}
  </span>
);

/** The same where only text can stand: "98765 43210". */
export const groupedText = (number: string) => number.replace(/^(\d{5})(\d{5})$/, '$1 $2');
