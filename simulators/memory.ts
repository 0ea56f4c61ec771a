/*
 * Holds one state object per name and writes the changed ones to JSON files every second, and once
 * more on close. On the way out the simulators' addresses become names, and on the way in they
 * become the present addresses, so a saved link survives a change of port.
 */
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

const SAVE_EVERY = 1000;

/** What companies remember over a restart, one file for each. Without a folder nothing is kept. */
export class Memory {
  readonly #folder: string | undefined;
  /** Addresses may be others after a restart, so the files hold their names. */
  readonly #addresses: Array<[name: string, address: string]>;
  readonly #states = new Map<string, { state: object; saved?: string }>();
  readonly #timer = setInterval(() => this.#save(), SAVE_EVERY).unref();

  constructor(folder: string | undefined, addresses: Record<string, string>) {
    this.#folder = folder;
    // An empty address would turn the search text into a bare "/", and every slash in a file would
    // be replaced.
    this.#addresses = Object.entries(addresses).filter(([, address]) => address);
  }

  /**
   * Callers must change the returned object in place, since saving reads the one held here. The
   * file is read only at the first request for a name.
   */
  kept<T extends object>(name: string, fresh: () => T): T {
    if (!this.#states.has(name)) this.#states.set(name, { state: this.#read(name) ?? fresh() });
    return this.#states.get(name)!.state as T;
  }

  close() {
    clearInterval(this.#timer);
    this.#save();
  }

  #read(name: string): object | undefined {
    const file = this.#folder && join(this.#folder, `${name}.json`);
    if (!file || !existsSync(file)) return undefined;
    let text = readFileSync(file, 'utf8');
    for (const [whose, address] of this.#addresses) text = text.replaceAll(`<${whose}>/`, `${address}/`);
    return JSON.parse(text);
  }

  #save() {
    if (!this.#folder) return;
    for (const [name, entry] of this.#states)
      try {
        let text = JSON.stringify(entry.state);
        for (const [whose, address] of this.#addresses) text = text.replaceAll(`${address}/`, `<${whose}>/`);
        if (text === entry.saved) continue;
        const file = join(this.#folder, `${name}.json`);
        mkdirSync(this.#folder, { recursive: true, mode: 0o700 });
        writeFileSync(`${file}.draft`, text);
        // The draft is complete before it takes the file's place, so an interrupted write leaves
        // the previous file whole.
        renameSync(`${file}.draft`, file);
        entry.saved = text;
      } catch (error) {
        console.error(`[simulators] ${name} is not saved:`, error);
      }
  }
}
