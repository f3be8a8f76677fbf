import { hear } from './attention.ts'
import { type Laid, laid, multiply, numbers, roomFor, type Rows } from './multiplying.ts'
import { createParting } from './pieces.ts'
import { type Learnt, readVocabulary, readWeights, type Weights } from './weights.ts'

/** What texts mean, as directions: the more alike two texts are, the closer theirs lie. */
export type Encoder = (texts: string[]) => Float32Array[]

/** Whoever says more at a time has said what it is about. */
const MOST_PIECES = 128
/** More pieces at a time take no less time. */
const PIECES_AT_ONCE = 256
/** Of each piece at first, and then */
const [SMALL, SIZE] = [256, 512]
const LEAST_SPREAD = 1e-6

type Norm = { scale: Float32Array; shift: Float32Array }
type Layer = {
  size: number
  before: Norm
  attend: Laid
  gather: Laid
  inside: Norm
  widen: Laid
  narrow: Laid
}

const rowsOf = (step: number): Rows => ({ at: roomFor((PIECES_AT_ONCE + 4) * step), step })
const [rows, other, wide, heard] = [rowsOf(SIZE), rowsOf(SIZE), rowsOf(3 * SIZE), rowsOf(SIZE)]

function readLayer(weights: Weights, number: number, size: number): Layer {
  const own = `Layer_${number}/TransformerLayer/`
  const norm = 'layer_prepostprocess/layer_norm/layer_norm_'
  const normOf = (part: string): Norm => ({
    scale: weights(own, `${part}${norm}scale`),
    shift: weights(own, `${part}${norm}bias`),
  })
  const matrixOf = (name: string, kind = 'kernel'): Laid =>
    laid(weights(own, `${name}/${kind}`), weights(own, `${name}/bias`))
  return {
    size,
    before: normOf('TransformerLayer/'),
    attend: matrixOf('qkv_transform_single'),
    gather: matrixOf('output_transform_single'),
    inside: normOf('FFN/'),
    widen: matrixOf('conv1', 'Tensordot/Reshape_1'),
    narrow: matrixOf('conv2', 'Tensordot/Reshape_1'),
  }
}

/** Each row around nothing, and as far spread as all others */
function normalise(from: Rows, to: Rows, { scale, shift }: Norm, count: number): void {
  const size = scale.length
  for (let row = 0; row < count; row++) {
    const [own, next] = [from.at + row * from.step, to.at + row * to.step]
    let [sum, squares] = [0, 0]
    for (let at = 0; at < size; at++) sum += numbers[own + at]!
    const mean = sum / size
    for (let at = 0; at < size; at++) squares += (numbers[own + at]! - mean) ** 2
    const spread = 1 / Math.sqrt(squares / size + LEAST_SPREAD)
    for (let at = 0; at < size; at++)
      numbers[next + at] = (numbers[own + at]! - mean) * spread * scale[at]! + shift[at]!
  }
}

function add(more: Rows, to: Rows, count: number): void {
  for (let at = 0; at < count * SIZE; at++) numbers[to.at + at]! += numbers[more.at + at]!
}

function takeOnlyPositive({ at, step }: Rows, count: number): void {
  for (let place = at; place < at + count * step; place++)
    if (numbers[place]! < 0) numbers[place] = 0
}

/** What becomes of the pieces of some texts, each text by itself */
function pass(layer: Layer, lengths: number[], count: number, enlarge?: Laid): void {
  const { size, before, attend, gather, inside, widen, narrow } = layer
  const asked = { at: wide.at, step: 3 * size }
  normalise(rows, other, before, count)
  multiply(other, attend, asked, count)
  let first = 0
  for (const length of lengths) {
    const own = { at: asked.at + first * asked.step, step: asked.step }
    hear(own, { at: heard.at + first * SIZE, step: SIZE }, length)
    first += length
  }
  if (enlarge) {
    multiply(rows, enlarge, other, count)
    numbers.copyWithin(rows.at, other.at, other.at + count * SIZE)
  }
  multiply(heard, gather, other, count)
  add(other, rows, count)
  normalise(rows, other, inside, count)
  multiply(other, widen, wide, count)
  takeOnlyPositive(wide, count)
  multiply(wide, narrow, other, count)
  add(other, rows, count)
}

/** What so many pieces from one on mean together */
function meanOf(first: number, count: number, to: Rows): void {
  for (let at = 0; at < SIZE; at++) {
    let sum = 0
    for (let row = first; row < first + count; row++) sum += numbers[rows.at + row * SIZE + at]!
    numbers[to.at + at] = sum / count
  }
}

function directionAt(place: number): Float32Array {
  const told = numbers.slice(place, place + SIZE).map(Math.tanh)
  const length = Math.sqrt(told.reduce((sum, value) => sum + value * value, 0))
  return told.map((value) => value / length)
}

/** Texts one after the other, as many together as are read at once */
function inGroups(texts: number[][]): number[][][] {
  const groups: number[][][] = [[]]
  let count = 0
  for (const text of texts) {
    if (count + text.length > PIECES_AT_ONCE) {
      groups.push([])
      count = 0
    }
    groups.at(-1)!.push(text)
    count += text.length
  }
  return groups
}

export async function openEncoder(learnt: Learnt): Promise<Encoder> {
  const partsOf = createParting(await readVocabulary())
  const weights = await readWeights(learnt)
  const pieces = weights('Embeddings_en')
  const paces = weights('TimingSignal/ExpandDims_1')
  const enlarge = laid(weights('dense/kernel'), weights('dense/bias'))
  const layers = [SMALL, SIZE].map((size, number) => readLayer(weights, number, size))
  const head = laid(weights('tanh_layer_0/weights'), weights('tanh_layer_0/bias'))

  /** A piece, and where in its text it stands */
  const enter = (piece: number, place: number, row: number): void => {
    const own = rows.at + row * SIZE
    for (let at = 0; at < SMALL; at++) numbers[own + at] = 2 * pieces[piece * SMALL + at]!
    for (const [at, pace] of paces.entries()) {
      numbers[own + at]! += Math.sin(place * pace)
      numbers[own + paces.length + at]! += Math.cos(place * pace)
    }
  }

  const encode = (texts: number[][]): Float32Array[] => {
    const count = texts.flatMap((text) => [...text.entries()]).length
    let row = 0
    for (const text of texts)
      for (const [place, piece] of text.entries()) enter(piece, place, row++)
    const lengths = texts.map(({ length }) => length)
    for (const [number, layer] of layers.entries())
      pass(layer, lengths, count, number === 0 ? enlarge : undefined)
    let first = 0
    for (const [text, length] of lengths.entries()) {
      meanOf(first, length, { at: other.at + text * SIZE, step: SIZE })
      first += length
    }
    multiply(other, head, heard, texts.length)
    return texts.map((_, text) => directionAt(heard.at + text * SIZE))
  }

  return (texts) => {
    // An empty text means nothing; each begins with a blank.
    const parted = texts.map((text) => partsOf(text.toLowerCase() || '.').slice(0, MOST_PIECES))
    return inGroups(parted).flatMap(encode)
  }
}
