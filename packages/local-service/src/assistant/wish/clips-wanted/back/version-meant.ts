import { tellingStemsIn } from '../../../../english/words.ts'
import { inDigits, shapeIn } from '../../../../requests/index.ts'
import type { Successors } from '../../clip-set/clip-set.ts'
import type { Facts } from '../../facts.ts'
import { LASTING, lastingAs } from '../../named-clips/lasting-as.ts'
import { tellingIn } from '../../named-clips/telling-words.ts'
import { SHAPES } from '../there/planned.ts'
import type { Clip } from '../there/stories-known.ts'

const TOO = /\btoo (?:long|short)\b/gi
const LONG = /\b(?:long(?:er)?|full|whole|uncut|complete)\b/i
const SHORT = /\bshort(?:er)?\b/i
const AT_FIRST = /\b(?:first version|start|beginning|originals?|originally|initial(?:ly)?)\b/i

/** Whether a longer or a shorter version is wanted: "it's too short now", "it was better long" */
function stepIn(words: string): number {
  const [too = ''] = words.match(TOO) ?? []
  const said = words.replaceAll(TOO, '')
  const isLong = LONG.test(said) || SHORT.test(too)
  const isShort = SHORT.test(said) || LONG.test(too)
  return Number(isLong) - Number(isShort)
}

/** Those that say most of what somebody misses in the clip that is there */
function tellingMost(words: string, versions: Clip[], now: Clip, facts: Facts): Clip[] {
  const stems = tellingIn(words)
  const saidIn = (clip: Clip): string[] => tellingStemsIn(facts.saidIn(clip.projectId))
  const there = saidIn(now)
  const missed = stems.filter((stem) => !there.includes(stem))
  const told = versions.map((each) => {
    const said = saidIn(each)
    return missed.filter((stem) => said.includes(stem)).length
  })
  return versions.filter((_, at) => told[at] === Math.max(...told))
}

/**
 * Of all earlier versions of a clip, the latest last, the one that somebody's words describe, or else the one in whose
 * place it came. Nothing where none is as they say.
 */
export function versionMeant(
  words: string,
  versions: Clip[],
  now: Clip,
  successors: Successors,
  facts: Facts,
): Clip | undefined {
  const [length] = LASTING.exec(inDigits(words)) ?? []
  const shape = shapeIn(words)
  const step = stepIn(words)
  const lasting =
    length &&
    lastingAs(
      length,
      [...versions.keys()],
      versions.map(({ lengthMs }) => lengthMs),
    )
  const fitting = versions.filter(
    (each, at) =>
      (!shape || each.shape === SHAPES[shape]) &&
      (!lasting || lasting.includes(at)) &&
      (lasting !== undefined || step === 0 || step * (each.lengthMs - now.lengthMs) > 0),
  )
  const telling = tellingMost(words, fitting, now, facts)
  if (AT_FIRST.test(words)) return telling[0]
  if (step > 0) return telling.toSorted((one, other) => one.lengthMs - other.lengthMs).at(-1)
  return telling.findLast((each) => successors[each.projectId] === now.projectId) ?? telling.at(-1)
}
