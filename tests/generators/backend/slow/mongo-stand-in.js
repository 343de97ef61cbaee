// node mongo-stand-in.js PORT: supports those commands of MongoDB's wire protocol that the services use. Documents are kept in memory.
const net = require('net');
const { Long, deserialize, serialize } = require('bson');
const mingo = require('mingo');
require('mingo/init/system'); // mingo's operators

const [OP_REPLY, OP_QUERY, OP_MSG] = [1, 2004, 2013];
const collections = {};

const matching = (documents, filter = {}) => mingo.find(documents, filter).all();
function change(document, { $set = {}, $inc = {}, ...others }) {
  if (Object.keys(others).length > 0) throw new Error(`no such operator: ${Object.keys(others)}`);
  for (const [key, step] of Object.entries($inc)) document[key] = (document[key] ?? 0) + step;
  return Object.assign(document, $set);
}

const hello = () => ({ ismaster: true, isWritablePrimary: true, maxBsonObjectSize: 2 ** 24, minWireVersion: 0, maxWireVersion: 21 });
const commands = {
  hello,
  ismaster: hello,
  ping: () => ({}),
  endsessions: () => ({}),
  createindexes: () => ({}), // accepted, but not enforced
  insert(documents, command) {
    if (command.documents.some(({ _id }) => documents.some((other) => other._id === _id))) throw new Error('E11000 duplicate key');
    documents.push(...command.documents);
    return { n: command.documents.length };
  },
  find(documents, { filter, sort, skip = 0, limit }, ns) {
    const found = mingo.find(documents, filter ?? {}).sort(sort ?? { _id: 1 }).all().slice(skip);
    return { cursor: { id: Long.ZERO, ns, firstBatch: found.slice(0, limit || undefined) } };
  },
  aggregate: (documents, { pipeline }, ns) => ({ cursor: { id: Long.ZERO, ns, firstBatch: mingo.aggregate(documents, pipeline) } }),
  update(documents, { updates: [{ q, u, multi }] }) {
    const n = matching(documents, q).slice(0, multi ? undefined : 1).map((document) => change(document, u)).length;
    return { n, nModified: n };
  },
  delete(documents, { deletes: [{ q }] }) {
    return { n: matching(documents, q).slice(0, 1).map((document) => documents.splice(documents.indexOf(document), 1)).length };
  },
  findandmodify(documents, { query, update, upsert, new: wantsNew }) {
    const [found] = matching(documents, query);
    const before = found ? { ...found } : null;
    if (!found && upsert) documents.push({ ...query });
    const after = found || upsert ? change(found ?? documents.at(-1), update) : null;
    return { value: wantsNew ? after : before };
  },
};

function run(command) {
  const [[name, collection]] = Object.entries(command);
  const ns = `${command.$db}.${collection}`;
  try {
    return serialize({ ...commands[name.toLowerCase()]((collections[ns] ??= []), command, ns), ok: 1 });
  } catch (error) {
    return serialize({ ok: 0, errmsg: `${name}: ${error.message}` });
  }
}

const documentAt = (message, at) => deserialize(message.subarray(at, at + message.readInt32LE(at)));

/** The message's sections are the command itself and named sequences of documents. */
function commandOf(message) {
  let command;
  const sequences = {};
  for (let at = 21; at < message.length; at += message.readInt32LE(at) + 1) {
    if (message[at - 1] === 0) {
      command = documentAt(message, at);
      continue;
    }
    const nameEnd = message.indexOf(0, at + 4);
    const documents = (sequences[message.toString('utf8', at + 4, nameEnd)] = []);
    for (let next = nameEnd + 1; next < at + message.readInt32LE(at); next += message.readInt32LE(next)) documents.push(documentAt(message, next));
  }
  return { ...command, ...sequences };
}

function answer(message) {
  const words = (...numbers) => Buffer.from(Int32Array.from(numbers).buffer);
  const isOld = message.readInt32LE(12) === OP_QUERY; // the first message from a driver
  const body = Buffer.concat(isOld
    ? [words(0, 0, 0, 0, 1), run(documentAt(message, message.indexOf(0, 20) + 9))]
    : [Buffer.alloc(5), run(commandOf(message))]);
  return Buffer.concat([words(16 + body.length, 0, message.readInt32LE(4), isOld ? OP_REPLY : OP_MSG), body]);
}

net.createServer({ noDelay: true }, (socket) => {
  let received = Buffer.alloc(0);
  socket.on('error', () => socket.destroy()).on('data', (chunk) => {
    received = Buffer.concat([received, chunk]);
    for (let size; received.length >= 4 && received.length >= (size = received.readInt32LE(0)); received = received.subarray(size)) {
      socket.write(answer(received.subarray(0, size)));
    }
  });
}).listen(process.argv[2], '127.0.0.1');
