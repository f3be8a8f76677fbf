import type { Named } from './ordered-parts.ts'

type Item = { name: string; start: number; end: number }

/** What stands between those that a text lists */
const JOINT = /\s*(?:[,;:/>→⏎]|->|\s[–-]\s|\b(?:and|then|next)\b)\s*/giu
const AROUND =
  /^(?:(?:one|an?|the|first|from|1) )+|(?: (?:one|clip|story|again|please|pls|thanks))*[.!?…]*$/giu

function itemsIn(text: string): Item[] {
  const joints = [...text.matchAll(JOINT), { 0: '', index: text.length }]
  let from = 0
  return joints.flatMap(({ 0: joint, index }) => {
    const [start, end] = [from, index]
    from = index + joint.length
    const name = text.slice(start, end).trim().replaceAll(AROUND, '').trim()
    return name ? [{ name, start, end }] : []
  })
}

const MOST_IN_TURN = 3

/** Where a text lists the same again and again, and what that is: "one wide, one upright, one wide" */
function turnsIn(text: string): { names: string[]; start: number; end: number } | undefined {
  const items = itemsIn(text)
  for (let count = 2; count <= MOST_IN_TURN; count++)
    for (let at = 0; at + count < items.length; at++) {
      const names = items.slice(at, at + count).map(({ name }) => name)
      // "I'd like one wide, one upright, one wide, one upright"
      const isFirst = names[0]!.endsWith(` ${items[at + count]!.name}`)
      if (isFirst) names[0] = items[at + count]!.name
      const isInTurn = ({ name }: Item, nth: number): boolean =>
        name.toLowerCase() === names[nth % count]!.toLowerCase()
      const others = items.slice(at + count)
      const end = others.findIndex((each, nth) => !isInTurn(each, nth))
      const again = others.slice(0, end < 0 ? undefined : end)
      if (again.length === 0 || new Set(names).size < count) continue
      const { start, end: firstEnd } = items[at]!
      const own = isFirst ? firstEnd - names[0]!.length : start
      return { names, start: own, end: again.at(-1)!.end }
    }
  return undefined
}

/** What only says that such a list comes: "mix them up a bit, please:" */
const ANNOUNCING = /(?:^|[,;]\s*|\b(?:and|but)\s+)[^,;:.!?]*:\s*$/i

/** The groups of clips of which a text wants one after the other, and what else it says; nothing where it names none */
export function groupsInTurn(
  text: string,
  named: Named,
): { groups: string[][]; left: string } | undefined {
  const turns = turnsIn(text)
  const groups = turns?.names.map((name) => named(name, true)?.clips ?? [])
  if (!turns || !groups || groups.some(({ length }) => length === 0)) return undefined
  const before = text.slice(0, turns.start).replace(ANNOUNCING, '')
  const behind = text.slice(turns.end).replace(/^[\s.!?]+$/, '')
  return { groups, left: `${before}${behind}`.trim() }
}

/** Clips of which those of several groups take turns; all others stand behind them as they do. */
export function inTurn(all: string[], groups: string[][]): string[] {
  const left = groups.map((group) => all.filter((id) => group.includes(id)))
  const longest = Math.max(...left.map(({ length }) => length))
  const order = Array.from({ length: longest }, (_, round) =>
    left.flatMap((group) => group[round] ?? []),
  ).flat()
  return [...new Set([...order, ...all])]
}
