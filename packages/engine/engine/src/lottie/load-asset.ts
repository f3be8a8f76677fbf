/*
 * Turns an address or an already parsed document into a checked asset with its size and duration.
 * Header numbers are tested first, then the structure, and the document is cloned last, so a
 * rejected one costs no copy and image paths are rewritten in the clone, not in the caller's
 * object.
 */
import type { LoadedLottie } from '../opening/index.ts'
import { checkLottieStructure, type JsonRecord, resolveLottieImagePaths } from './document/index.ts'

const fetchLottieJson = async (url: string): Promise<unknown> => {
  const response = await fetch(url)
  if (!response.ok) throw new Error(`Lottie asset ${response.status}: ${url}`)
  return response.json()
}

const finiteNumberAt = (document: JsonRecord, key: string): number => {
  const value = document[key]
  if (typeof value !== 'number' || !Number.isFinite(value)) throw new Error(`Invalid Lottie ${key}`)
  return value
}

/** `source` is an address or a parsed document. */
export const loadLottieAsset = async (
  source: unknown,
  fetchJson = fetchLottieJson,
): Promise<LoadedLottie> => {
  const document = typeof source === 'string' ? await fetchJson(source) : source
  if (typeof document !== 'object' || document === null) throw new Error('Invalid Lottie JSON')
  const read = (key: string): number => finiteNumberAt(document as JsonRecord, key)
  const [width, height, rate, first, end] = [
    read('w'),
    read('h'),
    read('fr'),
    read('ip'),
    read('op'),
  ]
  // Guards the division at the end: frames 0 to 10 at rate 10 give 1 second, while a rate of 0
  // would give no finite duration.
  if (width <= 0 || height <= 0 || rate <= 0 || end <= first)
    throw new Error('Invalid Lottie dimensions or frame range')
  checkLottieStructure(document)
  const data = structuredClone(document)
  // A parsed document or a relative address gives no absolute base, so its image paths stay as
  // written.
  if (typeof source === 'string' && /^https?:/.test(source)) resolveLottieImagePaths(data, source)
  return { kind: 'lottie', data, width, height, durationSeconds: (end - first) / rate }
}
