import type { StoredProject } from '../projects/stored-project.ts'
import { lengthIn } from '../runs/spoken-length.ts'
import { filled, REPLIES } from './replies.ts'

const SECOND = 1_000

/** How long finished results are, each and together, and which is the longest. */
export function lengthsTold(results: Pick<StoredProject, 'title' | 'durationMs'>[]): string {
  // The list shows whole seconds, and whoever adds them up is to find the same.
  const lengths = results.map(({ durationMs }) => Math.floor((durationMs ?? 0) / SECOND) * SECOND)
  const total = lengthIn(lengths.reduce((sum, length) => sum + length, 0))
  if (results.length === 1) return filled(REPLIES.lengths.one, { total })
  const each = new Intl.ListFormat('en').format(lengths.map(lengthIn))
  const longest = Math.max(...lengths)
  const at = lengths.indexOf(longest)
  const isOne = at === lengths.lastIndexOf(longest)
  const { many, longest: ofLongest } = REPLIES.lengths
  return [
    filled(many, { each, total }),
    ...(isOne ? [filled(ofLongest, { number: at + 1, title: results[at]!.title })] : []),
  ].join(' ')
}
