import type { Extent, Shape, StoryAfter } from '@kavrix/request-reader'
import type { Aspect } from '@kavrix/service-records'

import { lengthOf } from '../../../../choosing/index.ts'
import { lengthToldIn } from '../../../../requests/index.ts'
import type { PlannedClip, ToldStory } from '../../../../runs/brief.ts'
import { isTold, type Planned, SHAPES } from './planned.ts'
import type { Clip, Story } from './stories-known.ts'

export const ASPECTS = Object.fromEntries(
  Object.entries(SHAPES).map(([aspect, shape]) => [shape, aspect]),
) as Record<Shape, Aspect>

/** What is to become of one story's clips, each in the place of one that is there, or as a new one */
export type Entry = PlannedClip & {
  told?: ToldStory
  /** It comes in several shapes, whatever is said of all. */
  isShaped?: boolean
}

/** A new clip once for each of these shapes, or as it is where there are none */
export const newInShapes = (entry: Entry, shapes: Aspect[]): Entry[] =>
  shapes.length === 0
    ? [entry]
    : shapes.map((aspect, at) => {
        // Whatever is found for the first one, the others show it, too.
        const isAgain = at > 0 && entry.told !== undefined && !isTold(entry.told)
        return { ...entry, aspect, ...(isAgain && { isAgain }) }
      })

/** What else of a clip than its shape is to change */
export type Changes = Pick<PlannedClip, 'lasting' | 'cut' | 'isAsLong'>

const CHANGING = new Set<Extent>(['shorter', 'longer', 'lasting', 'cut'])

/** Whether a story is to come in other shapes beside those in which it is planned */
export const hasFurtherShapes = ({ shapes }: StoryAfter, { known: { planned } }: Story): boolean =>
  shapes.length > 1 && shapes.some((each) => !planned.includes(each))

export const isOfExtent = ({ extent }: StoryAfter): boolean => CHANGING.has(extent)

export type Changing = {
  /** Whether a message may mean a clip: of a story that is there in two shapes, only the one that is named changes. */
  isMeant: (clip: Clip, clips: Clip[]) => boolean
  /** What isn't meant stays as an open plan has it: a correction surely means others. */
  isAsPlanned?: boolean
  /** Another clip is wanted, and a change is all that is said of it: the old one stays, too. */
  isOfMore?: boolean
  /** Whether a clip stays beside another version of it in such a shape, where a message says so */
  staysBeside: (clip: Clip, wanted: Shape) => boolean | undefined
  /** Whether a message takes back that a plan keeps an old version */
  isOnly: boolean
  /** Whether an older version has all that somebody has changed in a clip since */
  isWhole: (old: Clip, clip: Clip) => boolean
  /** What of a clip that is there */
  ofClip: (clip: Clip, extent: Extent, former: Clip[]) => Changes | undefined
  /** What of a story that is only told, and what a clip tells that went */
  ofTold: (told: ToldStory, extent: Extent, id: string) => Pick<Entry, 'told' | 'lasting'>
  toldOf: (clip: Clip) => ToldStory | undefined
  /** What a new clip tells of which a message wants all of the story */
  wholeOf: (told: ToldStory, whole?: ToldStory) => ToldStory | undefined
}

const kept = (projectId: string): Entry => ({ projectId, becomes: 'kept' })
const back = (projectId: string): Entry => ({ projectId, becomes: 'kept', isBack: true })
/** For one that comes back, and not for a new one */
const out = (projectId: string): Entry => ({ projectId, becomes: 'replaced', isOut: true })

/** What was taken out of a planned clip stays out where it gets shorter still. */
function cutWithin({ cut }: Partial<PlannedClip> = {}, lasting = ''): PlannedClip['cut'] {
  const length = lengthToldIn(lasting)
  const lengthMs = cut?.parts.reduce((sum, part) => sum + lengthOf(part), 0) ?? 0
  return length && length.bestMs < lengthMs ? cut : undefined
}

/** A clip that is there, and is to have this shape */
function entryOfClip(
  story: Story,
  { shapes, extent }: StoryAfter,
  shape: Shape,
  source: Clip,
  { ofClip, isMeant, isOfMore, isAsPlanned, isWhole, isOnly, staysBeside }: Changing,
): Entry[] {
  const { former, planned, clips } = story
  const isSame = source.shape === shape
  const ofSource = planned.filter(({ id }) => id === source.projectId)
  const inShape = ofSource.find((each) => each.shape === shape)
  const own = (inShape ?? ofSource[0])?.clip
  // Beside a version of it in another shape, it stays as it is.
  const isLeft = !inShape && own?.isBeside
  const asPlanned = (isPlannedCut: boolean): Entry =>
    isPlannedCut && !isLeft && (own?.cut ?? own?.lasting)
      ? { ...own!, aspect: ASPECTS[shape] }
      : kept(source.projectId)
  if (isSame && !isMeant(source, clips))
    return [asPlanned(isAsPlanned === true && extent !== 'same')]
  // What is said of the length or the lines of a new version leaves the old one as it is, or is to be.
  const isOfNewVersion = shapes.some((each) => clips.every((clip) => clip.shape !== each))
  if (isSame && isOfNewVersion)
    return [
      asPlanned(ofSource.some((each) => each.shape === shape && each.clip.becomes === 'changed')),
    ]
  const versions = former.filter((each) => each.shape === shape)
  if (extent === 'before' && isSame) {
    const old = versions.findLast((each) => each.lengthMs !== source.lengthMs)
    const isStaying = isOfMore || staysBeside(source, shape)
    const own = isStaying ? kept(source.projectId) : out(source.projectId)
    return old ? [back(old.projectId), own] : [kept(source.projectId)]
  }
  const isPlanned = extent === 'planned' && own?.becomes === 'changed'
  const changes = isPlanned
    ? own
    : CHANGING.has(extent)
      ? ofClip(source, extent, former)
      : undefined
  if (isSame && !changes) return [kept(source.projectId)]
  const old = changes
    ? undefined
    : versions.findLast((each) => each.lengthMs === source.lengthMs && isWhole(each, source))
  if (old) return [back(old.projectId)]
  const { lasting, cut = cutWithin(own, lasting), isAsLong = !lasting } = changes ?? {}
  const isStillBeside = planned.some(
    ({ clip, shape: own }) => clip.projectId === source.projectId && clip.isBeside && own === shape,
  )
  const isBeside =
    isOfMore ||
    (staysBeside(source, shape) ??
      // Whoever says again what a plan makes of a clip takes back nothing else of it.
      ((isStillBeside && (isSame || !isOnly)) || (!isSame && shapes.includes(source.shape))))
  return [
    {
      projectId: source.projectId,
      becomes: 'changed',
      aspect: ASPECTS[shape],
      isAsLong,
      ...(lasting && { lasting }),
      ...(cut && { cut }),
      ...(isBeside && { isBeside }),
    },
  ]
}

/** A clip that went, and is wanted again, perhaps with something in it gone */
function entryOfFormer(
  { former }: Story,
  { extent }: StoryAfter,
  shape: Shape,
  { ofClip, toldOf }: Changing,
): Entry {
  const same = former.findLast((each) => each.shape === shape)
  const aspect = ASPECTS[shape]
  if (!same) {
    const { projectId } = former.at(-1)!
    const told = toldOf(former.at(-1)!)
    return told
      ? { becomes: 'new', aspect, told }
      : { projectId, becomes: 'changed', aspect, isAsLong: true }
  }
  const changes = CHANGING.has(extent) ? ofClip(same, extent, former) : undefined
  if (!changes) return back(same.projectId)
  return { projectId: same.projectId, becomes: 'changed', aspect, ...changes }
}

/** What a new clip of a story tells: nothing where one that went can come back */
function toldFor(story: Story, { extent }: StoryAfter, own?: Planned): ToldStory | undefined {
  const { whole, former, known } = story
  if (!own?.told) return former.length > 0 ? undefined : whole
  const isWhole = extent === 'same' && known.isPlannedCut && whole
  return isWhole ? { ...whole, topics: own.told.topics } : own.told
}

/** A story as an open plan leaves it: a clip that comes back is there, and what goes is not. */
function withBackPlanned(story: Story): { story: Story; back: string[]; gone: string[] } {
  const { clips, former, planned } = story
  const isFormer = (id: string): boolean => former.some(({ projectId }) => projectId === id)
  // One that stays beside what is made of it comes back, too.
  const back = planned.flatMap(({ id, clip }) =>
    clip.isBack || (clip.isBeside && isFormer(id)) ? id : [],
  )
  const gone = planned.flatMap(({ id, clip }) => (clip.becomes === 'replaced' ? id : []))
  if (back.length === 0) return { story, back: [], gone: [] }
  const all = [...clips, ...former]
  const isThere = (clip: Clip): boolean =>
    back.includes(clip.projectId) || (clips.includes(clip) && !gone.includes(clip.projectId))
  const then = all.filter(isThere)
  return {
    story: { ...story, clips: then, former: all.filter((each) => !then.includes(each)) },
    back,
    gone,
  }
}

/** What a plan does so that a story's clips are there as they should be, and no others */
export function entriesFor(known: Story, after: StoryAfter, changing: Changing): Entry[] {
  const { story, back, gone } = withBackPlanned(known)
  const entries = entriesOf(story, after, changing).flatMap((each): Entry[] => {
    const { projectId = '', becomes } = each
    // What is still there has nothing to come back from.
    if (gone.includes(projectId) && each.isBack) return [kept(projectId)]
    if (!back.includes(projectId) || becomes === 'changed') return [each]
    return becomes === 'kept' ? [{ ...each, isBack: true }] : []
  })
  const left = gone.filter((id) => !entries.some(({ projectId }) => projectId === id))
  return [...entries, ...left.map((projectId): Entry => ({ projectId, becomes: 'replaced' }))]
}

function entriesOf(story: Story, after: StoryAfter, changing: Changing): Entry[] {
  const { clips, former, planned } = story
  const { shapes, extent } = after
  const free = clips.filter(({ shape }) => !shapes.includes(shape))
  const own = planned.find((each) => each.told)
  const told = toldFor(story, after, own)
  const made = shapes.flatMap((shape): Entry[] => {
    const source = clips.find((each) => each.shape === shape) ?? free.shift() ?? clips[0]
    if (source) return entryOfClip(story, after, shape, source, changing)
    if (!told) return former.length > 0 ? [entryOfFormer(story, after, shape, changing)] : []
    const all = isTold(told) ? changing.wholeOf(told, story.whole) : undefined
    if (all) return [{ becomes: 'new', aspect: ASPECTS[shape], isAsLong: true, told: all }]
    const changes =
      CHANGING.has(extent) && (isTold(told) || extent !== 'cut')
        ? changing.ofTold(told, extent, own?.id ?? '')
        : { told, ...(extent === 'planned' && { lasting: own?.clip.lasting }) }
    const isAsLong = !CHANGING.has(extent) && own?.clip.isAsLong
    const isShaped = hasFurtherShapes(after, story)
    const look = { aspect: ASPECTS[shape], ...(isAsLong && { isAsLong }) }
    return [{ becomes: 'new', ...look, ...changes, ...(isShaped && { isShaped }) }]
  })
  // Beside a clip that is changed in its own shape, the old one doesn't stay.
  const isInPlace = ({ projectId }: Entry): boolean =>
    made.some(
      (each) =>
        each.projectId === projectId &&
        each.becomes === 'changed' &&
        !each.isBeside &&
        clips.some((clip) => clip.projectId === projectId && ASPECTS[clip.shape] === each.aspect),
    )
  const used = new Set(made.map(({ projectId }) => projectId))
  const others = clips
    .filter(({ projectId }) => !used.has(projectId))
    .map(({ projectId }): Entry => ({ projectId, becomes: 'replaced' }))
  // A clip beside which another shape of it comes is there without being named.
  const isNamed = ({ projectId, becomes, isBack }: Entry): boolean =>
    becomes === 'kept' &&
    !isBack &&
    made.some((each) => each.isBeside && each.projectId === projectId)
  const left = made.filter((each) => !isNamed(each))
  return [
    ...left.map((each) => (each.isBeside && isInPlace(each) ? { ...each, isBeside: false } : each)),
    ...others,
  ]
}
