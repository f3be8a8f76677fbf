/**
 * The two inner loops of XXH3 as a WebAssembly module, assembled here because compilers for it
 * are no part of the build. Four vectors hold the eight 64-bit sums.
 */

export const STRIPE_BYTES = 64
/**
 * Each stripe of a block reads the secret 8 bytes further on. The last starts at 15 * 8 = 120 and
 * ends at 184, inside the 192 bytes.
 */
export const STRIPES_PER_BLOCK = 16
const SECRET_BYTES = 192

/** Where the module finds its state in the memory it shares with its caller. */
export const SUMS_ADDRESS = 0
/**
 * The sums take bytes 0 to 63 and the secret 64 to 255, so input must lie at 256 or above.
 */
export const SECRET_ADDRESS = STRIPE_BYTES

const VECTOR_BYTES = 16
const VECTORS = STRIPE_BYTES / VECTOR_BYTES
const SCRAMBLE_SECRET_ADDRESS = SECRET_ADDRESS + SECRET_BYTES - STRIPE_BYTES
const SCRAMBLE_FACTOR = 0x9e3779b1

type Code = readonly number[]

/**
 * LEB128: seven bits a byte, lowest first, with the top bit set while more follow. 192 becomes
 * 0xc0 0x01.
 */
const unsigned = (value: number): number[] => {
  const bytes: number[] = []
  let rest = value
  for (; rest > 0x7f; rest >>>= 7) bytes.push((rest & 0x7f) | 0x80)
  return [...bytes, rest]
}

/**
 * Here bit 6 of the last byte is the sign, so the loop goes on until the rest lies within -64 to
 * 63: 64 takes two bytes, 0xc0 0x00, and -1 is the single byte 0x7f.
 */
const signed = (value: number): number[] => {
  const bytes: number[] = []
  let rest = value
  for (; rest < -64 || rest > 63; rest >>= 7) bytes.push((rest & 0x7f) | 0x80)
  return [...bytes, rest & 0x7f]
}

const list = (items: readonly Code[]): number[] => [...unsigned(items.length), ...items.flat()]
const sized = (code: Code): number[] => [...unsigned(code.length), ...code]
const section = (id: number, items: readonly Code[]): number[] => [id, ...sized(list(items))]
const nameOf = (name: string): number[] => sized([...Buffer.from(name)])

const I32 = 0x7f
const V128 = 0x7b

const get = (local: number): Code => [0x20, ...unsigned(local)]
const set = (local: number): Code => [0x21, ...unsigned(local)]
const tee = (local: number): Code => [0x22, ...unsigned(local)]
const number = (value: number): Code => [0x41, ...signed(value)]
const addNumbers: Code = [0x6a]
const loop: Code = [0x03, 0x40]
/**
 * Branches to the start of the innermost loop, and falls through once the number is 0.
 */
const repeatIfNotZero: Code = [0x0d, 0x00]
const end: Code = [0x0b]

const vector = (operation: number, ...operands: number[]): Code => [
  0xfd,
  ...unsigned(operation),
  ...operands,
]
/**
 * The second 0 is an alignment hint of one byte, which lets stripes start at any address.
 */
const load = (offset: number): Code => vector(0, 0, ...unsigned(offset))
const store = (offset: number): Code => vector(11, 0, ...unsigned(offset))
const xor = vector(0x51)
const add = vector(0xce)
const multiply = vector(0xd5)
const shiftRight = vector(0xcd)
const multiplyLowHalves = vector(0xde)

/** Picks 32-bit lanes of the one vector given twice. */
const pickLanes = (...lanes: number[]): Code =>
  vector(13, ...lanes.flatMap((lane) => [0, 1, 2, 3].map((byte) => lane * 4 + byte)))

/**
 * Puts the value into the low 32 bits of both 64-bit lanes with zeros above it, so it must be
 * below 2 ** 32.
 */
const vectorOf64 = (value: number): Code => {
  const bytes = [0, 8, 16, 24].map((shift) => (value >>> shift) & 0xff)
  return vector(12, ...bytes, 0, 0, 0, 0, ...bytes, 0, 0, 0, 0)
}

/**
 * Local numbers: the two i32 parameters come first, then the four sums at 2 to 5, DATA at 6 and
 * KEYED at 7. LOCALS declares those last six.
 */
const INPUT = 0
const SECOND_PARAMETER = 1
const SUMS = 2
const DATA = SUMS + VECTORS
const KEYED = DATA + 1
const LOCALS = [[...unsigned(VECTORS + 2), V128]]

const eachVector = (codeOf: (index: number) => Code[]): Code =>
  Array.from({ length: VECTORS }, (_, index) => codeOf(index).flat()).flat()

const loadSums = eachVector((index) => [
  number(SUMS_ADDRESS),
  load(index * VECTOR_BYTES),
  set(SUMS + index),
])

const storeSums = eachVector((index) => [
  number(SUMS_ADDRESS),
  get(SUMS + index),
  store(index * VECTOR_BYTES),
])

/** Each sum takes its neighbour's data, and the product of both halves of its own keyed data. */
const addStripe = (inputOffset: number, secret: Code, secretOffset: number): Code =>
  eachVector((index) => [
    get(INPUT),
    load(inputOffset + index * VECTOR_BYTES),
    tee(DATA),
    secret,
    load(secretOffset + index * VECTOR_BYTES),
    xor,
    set(KEYED),
    get(SUMS + index),
    get(DATA),
    get(DATA),
    pickLanes(2, 3, 0, 1),
    add,
    get(KEYED),
    get(KEYED),
    pickLanes(0, 2, 0, 2),
    get(KEYED),
    get(KEYED),
    pickLanes(1, 3, 1, 3),
    multiplyLowHalves,
    add,
    set(SUMS + index),
  ])

/**
 * Each sum becomes (sum ^ (sum >>> 47) ^ secret) * SCRAMBLE_FACTOR, cut to 64 bits.
 */
const scramble = eachVector((index) => [
  get(SUMS + index),
  get(SUMS + index),
  number(47),
  shiftRight,
  xor,
  number(SCRAMBLE_SECRET_ADDRESS),
  load(index * VECTOR_BYTES),
  xor,
  vectorOf64(SCRAMBLE_FACTOR),
  multiply,
  set(SUMS + index),
])

const blockStripes = Array.from({ length: STRIPES_PER_BLOCK }, (_, stripe) =>
  addStripe(stripe * STRIPE_BYTES, number(SECRET_ADDRESS), stripe * 8),
).flat()

/**
 * The sums stay in locals through the loop and reach memory after it. The count is lowered before
 * it is tested, so a count of 0 would wrap to -1 and run on past the input.
 */
const addBlocksCode = [
  loadSums,
  loop,
  blockStripes,
  scramble,
  get(INPUT),
  number(STRIPES_PER_BLOCK * STRIPE_BYTES),
  addNumbers,
  set(INPUT),
  get(SECOND_PARAMETER),
  number(-1),
  addNumbers,
  tee(SECOND_PARAMETER),
  repeatIfNotZero,
  end,
  storeSums,
]

/**
 * No scramble follows here, and the secret's address comes from the caller, because the last
 * stripe of an input uses an offset of its own.
 */
const addStripeCode = [loadSums, addStripe(0, get(SECOND_PARAMETER), 0), storeSums]

const functionOf = (code: readonly Code[]): Code => sized([...list(LOCALS), ...code.flat(), ...end])

const FILE_HEADER = [0x00, 0x61, 0x73, 0x6d, 0x01, 0x00, 0x00, 0x00]

/**
 * Sections must come in ascending order of their ids: one type with two i32 parameters and no
 * result, the imported memory, two functions of that type, their exports, and their bodies in the
 * same order.
 */
const assemble = (): Uint8Array =>
  new Uint8Array([
    ...FILE_HEADER,
    ...section(1, [[0x60, ...list([[I32], [I32]]), 0]]),
    ...section(2, [[...nameOf('host'), ...nameOf('memory'), 2, 0, 1]]),
    ...section(3, [[0], [0]]),
    ...section(7, [
      [...nameOf('addBlocks'), 0, 0],
      [...nameOf('addStripe'), 0, 1],
    ]),
    ...section(10, [functionOf(addBlocksCode), functionOf(addStripeCode)]),
  ])

/** What is used of the runtime's interface; its types come only with those of a page. */
declare const WebAssembly: {
  Memory: new (size: { initial: number }) => { readonly buffer: ArrayBuffer }
  Module: new (bytes: Uint8Array) => object
  Instance: new (module: object, imports: object) => { readonly exports: object }
}

export type StripeMachine = {
  /** 1 MiB that the functions work on. */
  memory: ArrayBuffer
  /** At least one block of 1024 bytes. */
  addBlocks(inputAddress: number, blocks: number): void
  addStripe(inputAddress: number, secretAddress: number): void
}

export const createStripeMachine = (): StripeMachine => {
  // 16 pages of 64 KiB. Nothing here grows the memory; growing would detach the buffer that
  // callers hold.
  const memory = new WebAssembly.Memory({ initial: 16 })
  const module = new WebAssembly.Module(assemble())
  const instance = new WebAssembly.Instance(module, { host: { memory } })
  const functions = instance.exports as Pick<StripeMachine, 'addBlocks' | 'addStripe'>
  return { ...functions, memory: memory.buffer }
}
