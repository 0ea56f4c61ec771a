import { posix } from 'node:path';
import { FLOORS, type Half } from './floors.ts';

/** The text of every source file, by its path from the project's root. */
export type Sources = ReadonlyMap<string, string>;

type Place = { half: Half; room: string; floor: number };

const TABLE = 'scripts/floors.ts';
const IMPORT = /(?:\bfrom |^import |\bimport\(\s*)'(\.[^']+)'/gm;

/** Imports of types and of files fetched later count too: the reader has to follow them all the same. */
function imports_of(file: string, text: string) {
  return [...text.matchAll(IMPORT)].map(({ 1: path, index }) => ({
    target: posix.join(posix.dirname(file), path!),
    line: text.slice(0, index).split('\n').length,
  }));
}

/** Null outside both halves; the floor is -1 for a room that the table lacks. */
function place_of(file: string): Place | null {
  const [half, room = ''] = file.replace(/^simulators\//, 'service/$&').split('/');
  if (half !== 'service' && half !== 'client') return null;
  return { half, room, floor: FLOORS[half].findIndex((rooms) => rooms.split(' ').includes(room)) };
}

/** What is wrong with one import and how to mend it; null when it runs downwards. */
function fault_of(file: string, target: string): string | null {
  if (target.startsWith('contract/')) return null;
  const [from, to] = [place_of(file), place_of(target)];
  if (!from)
    return 'Both halves run contract/, so it imports from neither. Move what it needs into contract/.';
  if (!to) return 'Only tests may import that. Move what both need into a room, or this file into test/.';
  if (from.half !== to.half) return 'The halves share only contract/. Move what both need there.';
  if (from.room === to.room || from.floor < to.floor || to.floor < 0) return null;
  const stands = from.floor === to.floor ? 'on the same floor as' : 'above';
  return [
    `"${to.room}" stands ${stands} "${from.room}", and imports run downwards. Do one of these:`,
    `- move what you need down, into "${from.room}" or a room below both;`,
    `- let "${to.room}", or a table above both, pass it in as an argument;`,
    `- if all of "${from.room}" belongs above "${to.room}", change the order in ${TABLE}.`,
  ].join('\n  ');
}

function wrong_ways(sources: Sources): string[] {
  const faults = new Set<string>();
  for (const [file, text] of sources) {
    // A test sets up whatever it needs, and nothing imports a test.
    if (file.endsWith('.test.ts')) continue;
    const place = place_of(file);
    if (place && place.floor < 0) {
      faults.add(
        `${place.half}/${place.room} has no floor.\n  Add it to ${TABLE}: above all that it imports, below all that import it.`,
      );
      continue;
    }
    for (const { target, line } of imports_of(file, text)) {
      const fault = fault_of(file, target);
      if (fault) faults.add(`${file}:${line} imports ${target}\n  ${fault}`);
    }
  }
  return [...faults];
}

function cycles(sources: Sources): string[] {
  const faults: string[] = [];
  const done = new Set<string>();

  function walk(file: string, path: string[]) {
    if (path.includes(file)) {
      faults.push(
        `These files import each other: ${[...path.slice(path.indexOf(file)), file].join(' → ')}\n` +
          '  Move what they share (often only a type) into a file that imports none of them, or pass it in.',
      );
    } else if (!done.has(file)) {
      const targets = imports_of(file, sources.get(file) ?? '').map(({ target }) => target);
      for (const target of new Set(targets)) walk(target, [...path, file]);
      done.add(file);
    }
  }
  for (const file of sources.keys()) walk(file, []);
  return faults;
}

/** Every import that runs upwards or in a circle, each with what to do about it. */
export const import_faults = (sources: Sources) => [...wrong_ways(sources), ...cycles(sources)];

/** The README tells the order too; a half that it tells otherwise comes back as the line to put there. */
export function readme_faults(readme: string): string[] {
  return Object.entries(FLOORS)
    .map(
      ([half, floors]) => `- **${half}**: ${floors.map((rooms) => rooms.replaceAll(' ', ', ')).join(' → ')}`,
    )
    .filter((line) => !readme.split(/\r?\n/).includes(line))
    .map((line) => `README.md tells another order than ${TABLE}. Its line must read:\n${line}`);
}
