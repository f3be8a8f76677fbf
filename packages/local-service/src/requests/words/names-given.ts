import { CLIPS, clipsIn, type IsClip, JOINT, NAMED, NUMBERS, POINTING } from './clips-called.ts'
import {
  ANY,
  type GivenName,
  isOnlyName,
  LARGE,
  nameIn,
  type Naming,
  NOT_THOSE,
  QUOTED,
} from './name-words.ts'
import { titlesSaidIn } from './titles-said.ts'

const TO = String.raw`(?:\s*(?:[:=]|[-–=]>|→)|\s+(?:to|as|into)\b:?)`
const CALLED = [
  String.raw`(?<clip>${CLIPS}|${NUMBERS})${TO}?\s*${QUOTED}`,
  String.raw`(?<clip>${CLIPS}|${NUMBERS})${TO}\s*${ANY}`,
  String.raw`(?<clip>${CLIPS}|${NUMBERS})\s+${LARGE}`,
  String.raw`(?<clip>${CLIPS})\s+${ANY}`,
  String.raw`(?<clip>${NAMED})(?:${TO}?\s*${QUOTED}|\s+${LARGE})`,
].map((words) => new RegExp(words, 'iuy'))
const BARE = new RegExp(
  String.raw`(?<clip>(?!(?:re)?(?:call|name|title)\b)[\p{L}\d'’-]+(?: [\p{L}\d'’-]+)?):?\s+${QUOTED}`,
  'iuy',
)
const NEXT = new RegExp(JOINT, 'iuy')
const NEXT_NAME = new RegExp(JOINT + QUOTED, 'iuy')

function calledAt(text: string, at: number, isClip: IsClip) {
  for (const pattern of CALLED) {
    pattern.lastIndex = at
    const found = pattern.exec(text)
    const { quoted, single } = found?.groups ?? {}
    const clip = found && clipsIn(found, isClip, (quoted ?? single) !== undefined)
    const named = clip && nameIn(found)
    if (named) return { ...named, clip, isPlain: found.groups!.any !== undefined }
  }
  // "Dress “Silk”, robot “Ansgar”"
  BARE.lastIndex = at
  const bare = BARE.exec(text)
  return bare && isClip(bare.groups!.clip!)
    ? { ...nameIn(bare)!, clip: bare.groups!.clip!, isPlain: false }
    : undefined
}

/** Names that stand in a row behind the clips that get them: "“Salt”, “Pepper” and “Chilli”" */
function namesInRow(text: string, first: GivenName, start: number) {
  const given = [first]
  for (let end = start; ; end = NEXT_NAME.lastIndex) {
    NEXT_NAME.lastIndex = end
    const next = NEXT_NAME.exec(text)
    if (!next)
      return { given: given.length > 1 ? given.map((each, nth) => ({ ...each, nth })) : given, end }
    given.push({ ...first, name: nameIn(next)!.name })
  }
}

/** "The first one Salt and the second one The sea" */
function listAt(text: string, start: number, isClip: IsClip): Naming | undefined {
  const given: GivenName[] = []
  let end = start
  let next = calledAt(text, start, isClip)
  while (next) {
    const { clip, name, like } = next
    const row = namesInRow(text, { clip, name, like }, next.end)
    given.push(...row.given)
    ;({ end } = row)
    NEXT.lastIndex = end
    const other = NEXT.test(text) ? calledAt(text, NEXT.lastIndex, isClip) : undefined
    // "… and the second one a bit shorter"
    next = other && (!other.isPlain || isOnlyName(other.name)) ? other : undefined
  }
  return given.length > 0 ? { start, end, given } : undefined
}

/** "The bit where they call it a day" gives no name, and neither does "and they call him Tim". */
const CALLING =
  /(?<=^|[.!?;:,–—⏎)]\s*|\b(?:and|then|but|so|just|please|pls|now|you|(?:can|could|may|shall) (?:i|we)|lets|let['’]s|also|to|oh|ok)\s+)(?:call|(?:re)?name|(?:re)?title)\s+|\btitles?(?: (?:pls|please|for them|for these))?\s*:\s*/giu
/** "The first one needs a better title, call it …" */
const OF_TITLE = /[^.!?;,:⏎]*\btitles?\b[^.!?;,:⏎]*[,:]?\s*(?:(?:and|so|just)\s+)?$/i
const OWNER = /\btitles? (?:of|for|on) /i
/** "And the first one, call that …" */
const NAMED_BEFORE = new RegExp(
  String.raw`(?<=^|[.!?;:,⏎]\s*|\band )(?<clip>${CLIPS}),\s*(?:please |just |also )?$`,
  'iu',
)
const A_CLIP = new RegExp(CLIPS, 'iu')
const IS_POINTING = new RegExp(`^${POINTING}$`, 'iu')

const calledIn = (text: string, isClip: IsClip): Naming[] =>
  [...text.matchAll(CALLING)].flatMap(({ 0: { length }, index }) => {
    const list = listAt(text, index + length, isClip)
    if (!list) return []
    const before = text.slice(0, index)
    const [why = ''] = OF_TITLE.exec(before) ?? NAMED_BEFORE.exec(before) ?? []
    const [meant] = A_CLIP.exec(why.split(OWNER).at(-1)!) ?? []
    const given = list.given.map((each) =>
      meant && IS_POINTING.test(each.clip)
        ? { ...each, clip: meant, isTitled: true as const }
        : each,
    )
    return { ...list, start: index - why.length, given }
  })

/** "The first: “Salt”. The second: “Pepper”" */
const NEXT_LINE = /\s*[.;⏎]\s*/uy

/** "The parade is called “The Emperor”, the dog “A regular”", "with the titles “Salt” and “Pepper”" */
function withNext(text: string, naming: Naming, isClip: IsClip): Naming {
  const [first, ...others] = naming.given
  if (!first) return naming
  if (first.clip === 'them' && others.length === 0)
    return { ...naming, ...namesInRow(text, first, naming.end) }
  const next = [NEXT, NEXT_LINE]
    .map((joint) => {
      joint.lastIndex = naming.end
      return joint.test(text) ? calledAt(text, joint.lastIndex, isClip) : undefined
    })
    .find((each) => each !== undefined)
  if (!next || next.isPlain) return naming
  const given = [...naming.given, { clip: next.clip, name: next.name }]
  return withNext(text, { ...naming, end: next.end, given }, isClip)
}

const MEANT = new RegExp(String.raw`\s*\((?:i mean )?(?<clip>${CLIPS})\)`, 'iuy')

/** "Call it Salt (the ring one)" */
function withMeant(text: string, naming: Naming): Naming {
  MEANT.lastIndex = naming.end
  const { clip } = MEANT.exec(text)?.groups ?? {}
  if (!clip) return naming
  return { ...naming, end: MEANT.lastIndex, given: naming.given.map((each) => ({ ...each, clip })) }
}

const ASKING =
  /\b(?:(?:can|could|would|will) you|(?:can|could|may|shall) (?:i|we)|i['’]?d (?:like|love)(?: you)? to|i (?:want|need)(?: you)? to|let['’]?s|please)\s*(?:(?:please|just|also)\s*)?$/i
const JOINED = /(?:,|\s)*(?:\b(?:oh|and|then|but|now)\s*)*$/i

const REFUSING = new RegExp(NOT_THOSE, 'iuy')

/** "Call the ring one Salt, not the roof one" says nothing else of that one. */
function endOf(text: string, { end }: Naming): number {
  REFUSING.lastIndex = end
  return REFUSING.test(text) ? REFUSING.lastIndex : end
}

type Given = {
  given: GivenName[]
  /** What is to be called something else, and nobody says how */
  unnamed: GivenName[]
  rest: string
}

/** The names that a message gives to clips, and all else that it says */
export function namesGivenIn(text: string, isClip: IsClip = () => false): Given {
  const namings = [...calledIn(text, isClip), ...titlesSaidIn(text, isClip)].reduce<Naming[]>(
    (all, next) =>
      all.some(({ start, end }) => next.start < end && start < next.end) ? all : [...all, next],
    [],
  )
  const inOrder = namings
    .map((each) => withNext(text, each, isClip))
    .map((each) => withMeant(text, each))
    .map((each) => ({ ...each, end: endOf(text, each) }))
    .toSorted((one, other) => one.start - other.start)
    .filter(({ start }, at, all) => all.slice(0, at).every(({ end }) => start >= end))
  const rest = inOrder.reduceRight((left, { start, end }) => {
    const before = left.slice(0, start).replace(ASKING, '').replace(JOINED, '')
    // "One of both, title: …, the dog first" lists them still.
    const joint =
      before && /^\s*,\s*(?!(?:and|but|then|plus)\b)/i.test(left.slice(end)) ? ', ' : ' '
    const behind = left
      .slice(end)
      .replace(before ? /^\s*,\s*/ : /^[\s.,;:!?]*(?:(?:and|then|but)\s)?/i, joint)
    return `${before}${behind}`
  }, text)
  const all = inOrder.flatMap(({ given }) => given)
  const given = all.filter(({ name }) => name !== '')
  const unnamed = all.filter(({ name }) => name === '')
  return { given, unnamed, rest: rest.trim() }
}
