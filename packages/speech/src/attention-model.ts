type Field = {
  number: number
  body: Uint8Array
  /** The field as it stands, with its key. */
  whole: Uint8Array
}

/** Numbers of fields in an ONNX file. */
const MODEL = { graph: 7 }
const GRAPH = { node: 1, initializer: 5, input: 11, output: 12 }
const NODE = { attribute: 5 }
const ATTRIBUTE = { name: 1, graph: 6 }
const VALUE = { name: 1 }

const FIRST_STEP = 'else_branch'
const INPUTS = ['input_ids', 'encoder_hidden_states']

/**
 * The decoder knows where in the sound it finds each token, but answers only the tokens. Of its two
 * branches, the one that takes a whole text at once becomes a model that answers this attention.
 */
export function attentionModelOf(decoder: Uint8Array, layers: number[]): Uint8Array {
  const model = fieldsOf(decoder)
  const graph = fieldsOf(fieldIn(model, MODEL.graph).body)
  const branches = fieldsOf(fieldIn(graph, GRAPH.node).body)
    .filter(({ number }) => number === NODE.attribute)
    .map(({ body }) => fieldsOf(body))
  const branch = branches.find((fields) => nameIn(fields, ATTRIBUTE.name) === FIRST_STEP)!
  const nodes = fieldsOf(fieldIn(branch, ATTRIBUTE.graph).body).filter(
    ({ number }) => number === GRAPH.node,
  )
  const weights = graph.filter(({ number }) => number === GRAPH.initializer)
  const inputs = graph.filter(
    ({ number, body }) =>
      number === GRAPH.input && INPUTS.includes(nameIn(fieldsOf(body), VALUE.name)),
  )
  const outputs = layers.map((layer) =>
    fieldOf(GRAPH.output, [fieldOf(VALUE.name, [new TextEncoder().encode(attentionOf(layer))])]),
  )
  const whole = [...nodes, ...weights, ...inputs].map((field) => field.whole)
  const others = model.filter(({ number }) => number !== MODEL.graph).map((field) => field.whole)
  return Buffer.concat([...others, fieldOf(MODEL.graph, [...whole, ...outputs])])
}

/** The output with the attention of a layer. */
export const attentionOf = (layer: number): string =>
  `/model/decoder/layers.${layer}/encoder_attn/Softmax_output_0`

const fieldIn = (fields: Field[], wanted: number): Field =>
  fields.find(({ number }) => number === wanted)!

const nameIn = (fields: Field[], wanted: number): string =>
  new TextDecoder().decode(fieldIn(fields, wanted).body)

/** Reads a message that holds whole numbers, texts and messages only. */
function fieldsOf(message: Uint8Array): Field[] {
  const fields: Field[] = []
  let at = 0
  const readNumber = (): number => {
    let value = 0
    for (let place = 1; ; place *= 128) {
      const byte = message[at++]!
      value += (byte & 127) * place
      if (byte < 128) return value
    }
  }
  while (at < message.length) {
    const from = at
    const key = readNumber()
    const value = readNumber()
    const hasBody = key % 8 === 2
    const bodyAt = at
    if (hasBody) at += value
    const body = message.subarray(bodyAt, at)
    fields.push({ number: Math.floor(key / 8), body, whole: message.subarray(from, at) })
  }
  return fields
}

function fieldOf(number: number, body: Uint8Array[]): Uint8Array {
  const length = body.reduce((sum, part) => sum + part.length, 0)
  return Buffer.concat([numberBytes(number * 8 + 2), numberBytes(length), ...body])
}

function numberBytes(value: number): Uint8Array {
  const bytes: number[] = []
  for (let rest = value; ; rest = Math.floor(rest / 128)) {
    if (rest < 128) return Uint8Array.from([...bytes, rest])
    bytes.push((rest % 128) + 128)
  }
}
