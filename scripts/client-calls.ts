import { posix } from 'node:path';
import { type ESTree, parseSync, Visitor } from 'vite';
import type { Sources } from './imports.ts';

type Node = ESTree.Node | null | undefined;
type Around = { name: string; params: (string | undefined)[] };
type Call = { file: string; to: string; args: Node[]; within: Around[] };
type Asked = { file: string; module: Node | string; action: Node };

/** Where a function that asks the service takes the module and the action; some always ask the same module. */
type Asker = { module: number | string; action: number };

/** Every other function that asks the service calls one of these in the end. */
const ROOTS = ['callApi', 'callApiCached', 'callApiEnvelope', 'fetchApiImage', 'uploadApi'];

/** What lists and counters are given to ask later, as `[module, action]`. */
const PAIRS = ['call', 'also', 'pays'];

const name_of = (node: Node) => (node?.type === 'Identifier' ? node.name : undefined);

/** The texts that an expression gives, as far as they are written out. */
function texts(node: Node | string): string[] {
  if (typeof node === 'string') return [node];
  if (node?.type === 'Literal') return [String(node.value)];
  if (node?.type === 'ConditionalExpression') return [...texts(node.consequent), ...texts(node.alternate)];
  return [];
}

/** What one file calls, and what it gives others to ask. */
function read(file: string, text: string) {
  const calls: Call[] = [];
  const given: Asked[] = [];
  const imported = new Map<string | undefined, string>();
  const names = new Map<Node, string>();
  const within: Around[] = [];

  const enter = (node: ESTree.Function | ESTree.ArrowFunctionExpression) => {
    const name = node.id ? `${file} ${node.id.name}` : (names.get(node) ?? '');
    const params = node.params.map((one) => name_of(one.type === 'AssignmentPattern' ? one.left : one));
    within.push({ name, params });
  };
  const leave = () => void within.pop();
  const pair = (name: unknown, value: Node) => {
    if (PAIRS.includes(String(name)) && value?.type === 'ArrayExpression')
      given.push({ file, module: value.elements[0], action: value.elements[1] });
  };

  new Visitor({
    ImportDeclaration({ source, specifiers }) {
      const from = posix.join(posix.dirname(file), source.value);
      for (const { local } of specifiers) imported.set(local.name, `${from} ${local.name}`);
    },
    VariableDeclarator: ({ id, init }) => void names.set(init, `${file} ${name_of(id)}`),
    Property({ key, value }) {
      names.set(value, `.${name_of(key)}`);
      pair(name_of(key), value);
    },
    JSXOpeningElement({ name, attributes }) {
      const props = new Map<unknown, Node>();
      for (const one of attributes) if (one.type === 'JSXAttribute') props.set(one.name.name, one.value);
      for (const [prop, value] of props)
        pair(prop, value?.type === 'JSXExpressionContainer' ? value.expression : value);
      if (name.type === 'JSXIdentifier' && name.name === 'DayHistory')
        given.push({ file, module: props.get('module'), action: props.get('action') });
    },
    FunctionDeclaration: enter,
    'FunctionDeclaration:exit': leave,
    FunctionExpression: enter,
    'FunctionExpression:exit': leave,
    ArrowFunctionExpression: enter,
    'ArrowFunctionExpression:exit': leave,
    CallExpression({ callee, arguments: args }) {
      const name = name_of(callee);
      const to =
        callee.type === 'MemberExpression'
          ? `.${name_of(callee.property)}`
          : (imported.get(name) ?? `${file} ${name}`);
      calls.push({ file, to, args, within: [...within] });
    },
  }).visit(parseSync(file, text).program);
  return { calls, given };
}

/** Everything that these files are seen to ask of the service: "module action", and the file that asks it. */
export function client_calls(sources: Sources): [asked: string, file: string][] {
  const files = [...sources].map(([file, text]) => read(file, text));
  const calls = files.flatMap((file) => file.calls);
  const askers = new Map<string, Asker>(
    ROOTS.map((name) => [`client/frame/api.ts ${name}`, { module: 0, action: 1 }]),
  );
  // What a hook gives is known by its name alone, wherever it was taken apart.
  const asker = (to: string) => askers.get(to) ?? askers.get(to.replace(/^.* /, '.'));
  const asked_by = ({ file, to, args }: Call): Asked[] => {
    const found = asker(to);
    if (!found) return [];
    const module = typeof found.module === 'string' ? found.module : args[found.module];
    return [{ file, module, action: args[found.action] }];
  };

  // Whoever hands on an action that he was given asks the service too, and so does whoever calls him.
  for (let known = 0; known < askers.size; ) {
    known = askers.size;
    for (const call of calls)
      for (const { module, action } of asked_by(call)) {
        const name = name_of(action);
        const by = call.within.findLast(({ params }) => name && params.includes(name));
        if (!by?.name || askers.has(by.name)) continue;
        const [fixed] = texts(module);
        const place = typeof module === 'string' ? -1 : by.params.indexOf(name_of(module));
        askers.set(by.name, { module: fixed ?? place, action: by.params.indexOf(name) });
      }
  }
  const all = [...files.flatMap((file) => file.given), ...calls.flatMap(asked_by)];
  return all.flatMap(({ file, module, action }) =>
    texts(module).flatMap((its) => texts(action).map((name): [string, string] => [`${its} ${name}`, file])),
  );
}
