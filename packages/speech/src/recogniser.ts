import { InferenceSession, Tensor } from 'onnxruntime-web'

import { attentionModelOf, attentionOf } from './attention-model.ts'
import { readModel } from './models.ts'
import { SAMPLE_RATE } from './sound.ts'
import { startsOf } from './token-times.ts'

const PACKAGE = '@moonshine-ai/moonshine-js'
const FOLDER = 'model/tiny/quantized'
const LAYERS = 6
const HEADS = 8
const HEAD_SIZE = 36
const START_TOKEN = 1
const END_TOKEN = 2
/** Nobody talks faster: a model that still goes on has begun to repeat itself. */
const MOST_TOKENS_PER_SECOND = 9
/**
 * The model writes another language down as English that nobody said, and is unsure of it: English
 * stays above this mean logarithm even in loud noise.
 */
const LEAST_LOG_PROBABILITY = -0.65
/** Of all heads, these follow the voice most closely. */
const FOLLOWING_HEADS = [
  { layer: 1, head: 0 },
  { layer: 1, head: 3 },
  { layer: 2, head: 1 },
]

/** A token with the natural logarithm of how likely the model held it. */
type Likeliest = { token: number; logProbability: number }

export type HeardToken = Likeliest & { startMs: number }

/** Writes down what is said in up to half a minute of sound, unless it can make nothing of it. */
export type Recogniser = (samples: Float32Array) => Promise<HeardToken[] | undefined>

export async function openRecogniser(): Promise<Recogniser> {
  const layers = [...new Set(FOLLOWING_HEADS.map(({ layer }) => layer))]
  const decoderFile = await readModel(PACKAGE, `${FOLDER}/decoder_model_merged.onnx`)
  // Each takes room that the one before it needed only while it was opened.
  const decoder = await InferenceSession.create(decoderFile)
  const attention = await InferenceSession.create(attentionModelOf(decoderFile, layers))
  const encoder = await InferenceSession.create(
    await readModel(PACKAGE, `${FOLDER}/encoder_model.onnx`),
  )

  return async (samples) => {
    const input = new Tensor('float32', samples, [1, samples.length])
    const { last_hidden_state: sound } = await encoder.run({ input_values: input })
    const mostTokens = Math.ceil((samples.length / SAMPLE_RATE) * MOST_TOKENS_PER_SECOND)
    const heard = await decode(decoder, sound!, mostTokens)
    if (!heard || !isEnglish(heard)) return undefined
    const tokens = heard.map(({ token }) => token)
    const answer = await attention.run({
      input_ids: tokensTensor([START_TOKEN, ...tokens]),
      encoder_hidden_states: sound!,
    })
    const maps = FOLLOWING_HEADS.map(({ layer, head }) => {
      const { data, dims } = answer[attentionOf(layer)]!
      const [, , rows, columns] = dims as [number, number, number, number]
      const from = head * rows * columns
      return (data as Float32Array).subarray(from, from + rows * columns)
    })
    const starts = startsOf(maps, tokens.length + 1)
    return heard.map((each, index) => ({ ...each, startMs: starts[index + 1]! }))
  }
}

function isEnglish(heard: Likeliest[]): boolean {
  const sum = heard.reduce((total, { logProbability }) => total + logProbability, 0)
  return sum >= LEAST_LOG_PROBABILITY * heard.length
}

/** What the model makes of the sound; nothing when it finds no end. */
async function decode(
  decoder: InferenceSession,
  sound: Tensor,
  mostTokens: number,
): Promise<Likeliest[] | undefined> {
  const heard: Likeliest[] = []
  const past = emptyPast()
  const changing = decoder.outputNames.filter((name) => !name.includes('.encoder.'))
  let token = START_TOKEN
  while (heard.length < mostTokens) {
    const isFirst = token === START_TOKEN
    const inputs = {
      ...past,
      input_ids: tokensTensor([token]),
      encoder_hidden_states: sound,
      use_cache_branch: new Tensor('bool', [!isFirst]),
    }
    // What is kept of the sound, the bulk of all, stays the same after the first token.
    const outputs = isFirst ? decoder.outputNames : changing
    const answer = await decoder.run(inputs, outputs)
    const next = likeliestOf(answer.logits!.data as Float32Array)
    token = next.token
    if (token === END_TOKEN) return heard
    heard.push(next)
    for (const name of Object.keys(past)) {
      past[name] = answer[name.replace('past_key_values', 'present')] ?? past[name]!
    }
  }
  return undefined
}

function emptyPast(): Record<string, Tensor> {
  const empty = new Tensor('float32', new Float32Array(), [0, HEADS, 1, HEAD_SIZE])
  const names = ['decoder.key', 'decoder.value', 'encoder.key', 'encoder.value']
  return Object.fromEntries(
    Array.from({ length: LAYERS }, (_, layer) =>
      names.map((name) => [`past_key_values.${layer}.${name}`, empty]),
    ).flat(),
  )
}

const tokensTensor = (tokens: number[]): Tensor =>
  new Tensor('int64', tokens.map(BigInt), [1, tokens.length])

function likeliestOf(logits: Float32Array): Likeliest {
  let token = 0
  for (let index = 1; index < logits.length; index++) {
    if (logits[index]! > logits[token]!) token = index
  }
  let sum = 0
  for (const logit of logits) sum += Math.exp(logit - logits[token]!)
  return { token, logProbability: -Math.log(sum) }
}
