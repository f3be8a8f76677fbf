import { tellingStemsIn } from '../../../english/words.ts'
import type { Reading } from '../../../requests/index.ts'
import { presentOf } from '../clips-spoken-of/present.ts'
import { IN_SHAPE } from '../clips-wanted/named/shapes-named.ts'
import type { Facts } from '../facts.ts'
import type { Wish } from '../wish.ts'
import type { NamedClips } from './clip-cuts.ts'
import type { ClipsCalled } from './clips-known.ts'
import { clipsPlanned } from './clips-planned.ts'
import { versionsMeant } from './versions-meant.ts'

/** Whatever else a name is marked as, "Owen" may only be said in a clip. */
const OF_CLIP =
  /\b(?:ones?|clips?|videos?|versions?|stor(?:y|ies)|number|first|second|third|last|other)\b/i
/** "The same clip" is one that was named before. */
const ANY = /\b(?:same|new|another|each|every)\b/i
/** "Should end with", "starts at", "without" */
const OF_SENTENCES = String.raw` (?:(?:(?:should|must|can|could|has to|needs to) )?(?:start|begin|end|stop|finish)s? (?:with|at|on|after|before|when|where)|without|w\/o)\b`
/** "The end of the first one" */
const PART_OF =
  /^(?:the )?(?:\w+ ){0,2}?(?:sentences?|lines?|half|third|quarter|start|beginning|end|ending) (?:of|in) /i
const LAST_THE = /\b(?:the|my|our) (?!.*\b(?:the|my|our) )/i
/** "The last two sentences", "the first half" */
const COUNTED = /^(?:the )?(?:first|last|second) (?:\w+ )?(?:sentence|line|half|third|quarter)s?\b/i
/** "Trailer one", "the clip with the dress", "in Priya take out", "Priya's:", "the baby starts at", "the pilot's line" */
const CLIP_NAME = new RegExp(
  [
    String.raw`\b(?:the |my |our )?(?:[\p{L}\d'’-]+ ){1,4}?(?:one|clip|video)\b(?! more\b)`,
    String.raw`\b(?:the |my |our )?(?:one|clip|video) (?:with|about|of|where) [^,.;:?!]+?(?=[,.;:?!]| (?:and|but|can|could|should|ends?|starts?|goes)\b|$)`,
    String.raw`(?<=\b(?:in|from) )\p{L}+(?= (?:take|cut|leave|drop|lose|remove)\b)`,
    String.raw`(?<=^|[.,;!?] (?:and )?)\p{L}+['’]s(?=:)`,
    String.raw`\b(?:the|my|our) [\p{L}-]+(?=['’]s (?:sentence|line|bit|part|remark)\b)`,
    String.raw`(?<=^|[.,;!?] |\band )(?:the|my|our) (?:[\p{L}\d'’-]+ ){0,3}?[\p{L}\d'’-]+(?=${OF_SENTENCES})`,
  ].join('|'),
  'giu',
)

/** So many telling words are no sentence that a clip says by chance. */
const FEWEST_CALLED = 2

/** What clips were asked for, where a message calls them by just that */
function topicsCalled(text: string, topics: string[] = []): { start: number; words: string }[] {
  const said = text.toLowerCase()
  return topics.flatMap((topic) => {
    const start = said.indexOf(topic.toLowerCase())
    const isName = start >= 0 && tellingStemsIn(topic).length >= FEWEST_CALLED
    return isName ? { start, words: text.slice(start, start + topic.length) } : []
  })
}

/** The clips that may be named, with their ids: those that are there, or else those of a first plan */
export function clipsCalledOf(wish: Wish, facts: Facts): ClipsCalled {
  if (wish.isDone) return { ids: wish.results!.projectIds, clips: presentOf(wish, facts) }
  const clips = clipsPlanned(wish, facts)
  const said = clips.map(({ sentences }) => sentences.map(({ text }) => text).join(' '))
  return {
    ids: clips.map(({ projectId }) => projectId),
    clips: { titles: clips.map(({ name }) => name), said: () => said },
  }
}

export function namesIn(
  { text, passages }: Reading,
  called: ClipsCalled,
  facts: Facts,
): NamedClips {
  const { clips } = called
  // "The power cut" cuts nothing, and neither does a title that is quoted.
  const isCalled = (words: string): boolean => {
    const name = words.replaceAll(/["“”]/g, '').toLowerCase()
    const names = [...(clips.topics ?? []), ...(/ .* /.test(name) ? clips.titles : [])]
    return names.some((each) => each.toLowerCase().includes(name))
  }
  const marked = passages
    .filter(({ mark, start }) => /results|kept/.test(mark) && !COUNTED.test(text.slice(start)))
    .filter(({ text: words }) => OF_CLIP.test(words) || isCalled(words))
    .map(({ start, text: words }) => {
      const [part = ''] = PART_OF.exec(words) ?? []
      return { start: start + part.length, words: words.slice(part.length) }
    })
  const isMarked = (start: number, end: number): boolean =>
    marked.some((each) => each.start < end && each.start + each.words.length > start)
  const calling = [...text.matchAll(CLIP_NAME)].map(({ index, 0: words }) => {
    // "Goes from the wide one"
    const from = /\b(?:one|clip|video)$/i.test(words) ? Math.max(0, words.search(LAST_THE)) : 0
    return { start: index + from, words: words.slice(from) }
  })
  const topics = topicsCalled(text, clips.topics).filter(({ start }) =>
    calling.every((each) => start < each.start || start >= each.start + each.words.length),
  )
  const others = [...calling, ...topics].filter(
    ({ start, words }) => !isMarked(start, start + words.length) && !ANY.test(words),
  )
  return [...marked, ...others]
    .toSorted((one, other) => one.start - other.start)
    .reduce<NamedClips>((all, { start, words }) => {
      const last = all.at(-1)?.projectIds
      // "One where it rains" is not clip one.
      const name = words.replace(/^one (?=\p{L})/iu, 'the one ')
      const { 0: shape, index } = IN_SHAPE.exec(text.slice(start + words.length)) ?? {}
      // "The goat in wide"
      const ofShape = index === 0 ? versionsMeant(name + shape, called, facts) : undefined
      const meant = ofShape?.projectIds.length ? ofShape : versionsMeant(name, called, facts, last)
      return meant.projectIds.length > 0
        ? [...all, { start, end: start + words.length, ...meant }]
        : all
    }, [])
}
