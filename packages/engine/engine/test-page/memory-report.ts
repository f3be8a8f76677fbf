/*
 * Builds a panel that lists the page's caches, each with its use, its budget and a meter. The list
 * stays empty until update is called, and each update replaces all rows.
 */
import { collectCacheUsage } from '../src/device/index.ts'
import type { MergedCacheUsage } from '../src/device/index.ts'
import { element } from './elements.ts'

const MEBIBYTE = 1_048_576

const sizeOf = (bytes: number): string => (bytes / MEBIBYTE).toFixed(1)

/** "videoFrames" as people write it. */
const labelOf = (cache: string): string => {
  const words = cache.replace(/[A-Z]/g, (letter) => ` ${letter.toLowerCase()}`)
  return words[0]!.toUpperCase() + words.slice(1)
}

const rowOf = ({ cache, bytes, budget, entries, sizes }: MergedCacheUsage): HTMLElement => {
  // A budget of 0 shows only the bytes held.
  const limit = budget > 0 ? ` of ${sizeOf(budget)}` : ''
  const title = [entries === undefined ? '' : `${entries} entries`, sizes]
    .filter(Boolean)
    .join(', ')
  // The maximum grows with the bytes, so 30 held against a budget of 20 fills the meter and passes
  // its high mark; the 1 keeps the range valid when both are 0.
  const meter = element('meter', { max: Math.max(budget, bytes, 1), value: bytes })
  meter.high = budget
  const row = element(
    'li',
    { title },
    element('span', {}, labelOf(cache)),
    element('span', {}, `${sizeOf(bytes)}${limit} MiB`),
    meter,
  )
  row.dataset.cache = cache
  return row
}

/** Shows what every cache holds against its budget. */
export const createMemoryReport = (): { view: HTMLElement; update(): void } => {
  const list = element('ul')
  const view = element('aside', { className: 'memory' }, element('h2', {}, 'Memory'), list)
  return { view, update: () => list.replaceChildren(...collectCacheUsage().map(rowOf)) }
}
