import { Tensor } from 'onnxruntime-web'

import { openModel } from './models.ts'
import { SAMPLE_RATE } from './sound.ts'

const PACKAGE = '@moonshine-ai/moonshine-js'
const FOLDER = 'model/tiny/quantized'
const LAYERS = 6
const HEADS = 8
const HEAD_SIZE = 36
const START_TOKEN = 1
const END_TOKEN = 2
/** Nobody talks faster; without a limit, a model that repeats itself would never end. */
const MOST_TOKENS_PER_SECOND = 8

export type Recognised = {
  tokens: number[]
  /** Natural logarithm of how likely the model held each token. */
  logProbabilities: number[]
}

export type Recogniser = (samples: Float32Array) => Promise<Recognised>

export async function openRecogniser(): Promise<Recogniser> {
  const encoder = await openModel(PACKAGE, `${FOLDER}/encoder_model.onnx`)
  const decoder = await openModel(PACKAGE, `${FOLDER}/decoder_model_merged.onnx`)

  return async (samples) => {
    const input = new Tensor('float32', samples, [1, samples.length])
    const { last_hidden_state: sound } = await encoder.run({ input_values: input })
    const mostTokens = Math.ceil((samples.length / SAMPLE_RATE) * MOST_TOKENS_PER_SECOND)
    const heard: Recognised = { tokens: [], logProbabilities: [] }
    let past = emptyPast()
    let token = START_TOKEN
    while (heard.tokens.length < mostTokens) {
      const isFirst = token === START_TOKEN
      const answer = await decoder.run({
        ...past,
        input_ids: new Tensor('int64', [BigInt(token)], [1, 1]),
        encoder_hidden_states: sound!,
        use_cache_branch: new Tensor('bool', [!isFirst]),
      })
      const next = likeliestOf(answer.logits!.data as Float32Array)
      token = next.token
      if (token === END_TOKEN) break
      heard.tokens.push(token)
      heard.logProbabilities.push(next.logProbability)
      past = Object.fromEntries(
        Object.entries(past).map(([name, tensor]) => {
          // What is kept of the sound is answered with the first token only.
          const isKept = name.includes('.encoder.') && !isFirst
          return [name, isKept ? tensor : answer[name.replace('past_key_values', 'present')]!]
        }),
      )
    }
    return heard
  }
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

function likeliestOf(logits: Float32Array): { token: number; logProbability: number } {
  let token = 0
  for (let index = 1; index < logits.length; index++) {
    if (logits[index]! > logits[token]!) token = index
  }
  let sum = 0
  for (const logit of logits) sum += Math.exp(logit - logits[token]!)
  return { token, logProbability: -Math.log(sum) }
}
