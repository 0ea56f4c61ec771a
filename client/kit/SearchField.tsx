import { Search, X } from 'lucide-react';
import { type ComponentProps, useRef } from 'react';
import { cx } from './cx.ts';
import { IconButton } from './IconButton.tsx';

interface Props extends Omit<ComponentProps<'input'>, 'onChange' | 'value'> {
  value: string;
  onChange: (value: string) => void;
  /** Also its name for a screen reader. */
  placeholder: string;
}

export function SearchField({ value, onChange, placeholder, className, ...input }: Props) {
  const field = useRef<HTMLInputElement>(null);
  return (
    <span className={cx('relative flex items-center', className)}>
      <Search aria-hidden className="pointer-events-none absolute left-3.5 size-5 text-soft" />
      <input
        ref={field}
        type="search"
        enterKeyHint="search"
        aria-label={placeholder}
        {...input}
        placeholder={placeholder}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        // Below 16 pixels iPhones zoom in. On a phone the field comes into view with what it finds, which stands below it.
        className="min-h-11 w-full rounded-field border border-edge bg-card pr-11 pl-11 text-ellipsis text-base pointer-coarse:text-lg placeholder-shown:pr-3 transition focus:border-brand focus:outline-2 focus:outline-brand focus:-outline-offset-1 pointer-coarse:scroll-mb-[45dvh] [&::-webkit-search-cancel-button]:hidden"
      />
      {value && (
        <IconButton
          icon={X}
          label="Clear"
          onClick={() => {
            onChange('');
            // The button goes with the text, and the next thing is to type another.
            field.current?.focus();
          }}
          className="absolute right-0 text-soft"
        />
      )}
    </span>
  );
}
