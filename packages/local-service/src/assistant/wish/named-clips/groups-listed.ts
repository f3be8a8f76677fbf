import { countNamed, SHAPE } from '../../../requests/index.ts'
import type { NamedClips } from './clip-names.ts'
import { aboutIn, inOrder } from './clips-about.ts'
import { clipsNumbered } from './clips-described.ts'
import { groupNamed } from './clips-grouped.ts'

const GROUP = String.raw`the (?<group>single|separate|individual|original|${SHAPE})`
const CLIPS = '(?:ones|clips|videos|versions)'
const WORD = String.raw`[\p{L}'’-]+`
const listOf = (name: string): string =>
  String.raw`(?<names>${name}(?:, ${name})*,? (?:and|&|n) ${name})`

/** "The single banana and seal", "the upright ones of the goose and the wedding" */
const LISTED = [
  new RegExp(String.raw`\b${GROUP} ${CLIPS} (?:of|about|with) ${listOf(`(?:the )?${WORD}`)}`, 'iu'),
  new RegExp(String.raw`\b${GROUP} (?!${CLIPS}\b)${listOf(WORD)}`, 'iu'),
]
const LINK = /,? (?:and|&|n) |, /
/** "The other two wide, too": like those that are wide already */
const OTHERS =
  /(?<others>\bthe other (?:two|three|four|five|\d+)\b)(?<look>[^.,;!?]*?)(?:,? (?:too|as well))?(?=(?: please| pls)?(?:[.,;!?]|$))/i

/**
 * What sets clips apart before a list of names is said of each of them: they are called by their numbers, and so are "the
 * other two" of that group. Nothing changes where a name means none of these, or several.
 */
export function withGroupsNumbered(text: string, clips: NamedClips): string {
  const found = LISTED.map((pattern) => pattern.exec(text)).find(Boolean)
  if (!found) return text
  const { group: word = '', names = '' } = found.groups!
  const group = groupNamed(`the ${word} ones`, clips)
  const meant = names
    .split(LINK)
    .map((name) => aboutIn(name, group, { ...clips, meant: undefined }))
  const places = inOrder(meant.flat())
  if (meant.some(({ length }) => length !== 1) || places.length < meant.length) return text
  const left = group.filter((at) => !places.includes(at))
  const end = found.index + found[0].length
  const behind = text.slice(end).replace(OTHERS, (...all) => {
    const [whole, { others, look }] = [all[0], all.at(-1)] as [string, Record<string, string>]
    return countNamed(others!) === left.length ? clipsNumbered(left) + look : whole
  })
  return text.slice(0, found.index) + clipsNumbered(places) + behind
}
