import type { Wish } from '../wish.ts'

/** "No, “Poor Bertha”", "or rather 'Bertha'" */
const ONLY_NAME =
  /^\W*(?:(?:no+|nope|or|rather|better|sorry|actually|wait|oh|hm+|i mean|i meant|make (?:it|that)|please)\b\W*)*(?:["“„«](?<quoted>[^"”“»]+)["”“»]|['‘](?<single>[^'’]+)['’])\W*(?:(?:please|pls|instead)\W*)?$/i

/** Whoever has just named a clip, and writes only another name, means that one. */
export function withNameAgain(message: string, { titled, results }: Wish): string {
  const { quoted, single } = ONLY_NAME.exec(message)?.groups ?? {}
  const name = quoted ?? single
  if (!name || !titled || titled.isBack || !results) return message
  const places = titled.titles.map(({ projectId }) => results.projectIds.indexOf(projectId) + 1)
  const isOfOne = new Set(titled.titles.map(({ title }) => title)).size === 1
  return isOfOne ? `Call ${places.map((at) => `clip ${at}`).join(' and ')} “${name}”` : message
}
