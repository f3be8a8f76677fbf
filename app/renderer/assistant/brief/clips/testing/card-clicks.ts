import {
  type AgentBrief,
  type ClipSet,
  type Conversation,
  type ForeseenResult,
  keepsOldClips,
  type Versions,
  versionsApart,
  withOldClips,
} from '../../../../foundation/api/index.ts'
import { joinableTo, withClipBehind } from '../chosen-behind.ts'
import {
  choosableClips,
  joinedAsItIs,
  untouchedClips,
  withClipOpened,
  withClipToggled,
  withoutIdleClips,
} from '../chosen-clips.ts'
import { formerClips, withFormerShaped, withFormerToggled } from '../chosen-former.ts'
import { placesAfter } from '../chosen-length.ts'
import { withMomentToggled } from '../chosen-moments.ts'
import { clipApart, piecesOf, withPieceMoved, withPieceToggled } from '../chosen-order.ts'
import { withSentences, withSentenceToggled } from '../chosen-sentences.ts'
import { clipsThen, withClipMoved } from '../chosen-sequence.ts'
import { clipsMadeBy, withShapeOfAll, withShapesChosen } from '../chosen-shapes.ts'
import { areSinglesOut, singleClips, withSinglesOut } from '../chosen-singles.ts'
import { withOwnTitles, withTitle } from '../chosen-titles.ts'
import { newMomentsOf } from '../plan-in-step.ts'

/** The card of an open plan, and what the page knows beside it */
export type Card = {
  messageId: string
  original: AgentBrief
  /** As it is chosen now */
  brief: AgentBrief
  projects: NonNullable<Conversation['projects']>
  sets: ClipSet[]
}

/** What a start of the card carries out */
export const planOn = ({ brief, original, projects }: Card): AgentBrief =>
  brief === original ? brief : withoutIdleClips(brief, original, projects)

/** The same, as the card shows it */
export const planShownOn = (card: Card): AgentBrief => withOwnTitles(planOn(card), card.projects)

/** One of a list; nothing of an empty one */
export type Pick = <Each>(list: readonly Each[]) => Each | undefined

/** What the card shows after a click; nothing where it offers none */
type Click = (card: Card, pick: Pick) => AgentBrief | undefined

const SHAPES = ['9:16', '16:9', '1:1'] as const
const TITLES = ['A good start', 'What we learnt']

const finishedOn = ({ original, projects }: Card) => [
  ...choosableClips(original, projects),
  ...untouchedClips(original, projects),
]

/** A clip that is put together, on a plan that makes it: one that stays is made anew once something of it changes. */
function joinedOn({ original, brief, projects }: Card): [AgentBrief, ForeseenResult][] {
  const staying = Object.keys(projects).flatMap((projectId) => {
    const isKept = brief.clips?.some(
      (each) => each.projectId === projectId && each.becomes === 'kept',
    )
    return (isKept && joinedAsItIs(brief, projectId)) || []
  })
  return [
    ...(brief.results ?? []).map((clip): [AgentBrief, ForeseenResult] => [brief, clip]),
    ...staying.map((clip): [AgentBrief, ForeseenResult] => [
      withClipOpened(brief, clip, original),
      clip,
    ]),
  ].filter(([, clip]) => piecesOf(clip).length > 0)
}

const onMadeClip =
  (click: (card: Card, versions: Versions, pick: Pick) => AgentBrief | undefined): Click =>
  (card, pick) => {
    const versions = pick(clipsMadeBy(card.brief))
    return versions && click(card, versions, pick)
  }

const onFinishedClip =
  (change: 'changed' | 'replaced'): Click =>
  (card, pick) => {
    const clip = pick(finishedOn(card))
    const { brief, original, projects } = card
    return clip && withClipToggled(brief, clip.projectId, original, projects, change)
  }

/** All that may be clicked on the card of a plan */
export const CLICKS: Record<string, Click> = {
  'a finished clip': onFinishedClip('changed'),
  'the end of a finished clip': onFinishedClip('replaced'),
  'a moment': ({ brief, original }, pick) => {
    const moment = pick([...newMomentsOf(brief), ...(brief.others ?? [])])
    return moment && withMomentToggled(brief, moment, original)
  },
  'a sentence': onMadeClip(({ brief }, [clip], pick) => {
    const place = pick([...(clip.story?.sentences.keys() ?? [])])
    return place === undefined ? undefined : withSentenceToggled(brief, clip, place)
  }),
  'a length': onMadeClip(({ brief }, [clip], pick) => {
    const places = placesAfter(clip, pick(['shorter', 'longer', 'whole'] as const)!)
    return places && withSentences(brief, clip, places)
  }),
  'a shape': onMadeClip(({ brief, original, projects }, versions, pick) => {
    const [, ...further] = versions.map(({ aspect }) => aspect)
    const shape = pick(SHAPES.filter((each) => !further.includes(each)))!
    return withShapesChosen(brief, versions, [shape, ...further], original, projects)
  }),
  'a further shape': onMadeClip(({ brief, original, projects }, versions, pick) => {
    const [first, ...further] = versions.map(({ aspect }) => aspect)
    const shape = pick(SHAPES.filter((each) => each !== first))!
    const others = further.filter((each) => each !== shape)
    const next = others.length < further.length ? others : [...further, shape]
    return withShapesChosen(brief, versions, [first!, ...next], original, projects)
  }),
  'a shape for all': ({ brief, original, projects }, pick) =>
    withShapeOfAll(brief, pick(SHAPES)!, original, projects),
  'a title': ({ brief }, pick) => {
    const versions = pick(versionsApart(newMomentsOf(brief)))
    return versions && withTitle(brief, versions, pick(TITLES)!)
  },
  'one more behind a clip': onMadeClip(({ brief, original, projects }, [clip], pick) => {
    const isThere = (id: string): boolean =>
      id in projects && brief.clips?.some(({ projectId }) => projectId === id) === true
    const next = pick(Object.values(joinableTo(brief, clip, isThere)).flat())
    return next && withClipBehind(brief, clip, next, original)
  }),
  'a place in a clip': (card, pick) => {
    const [brief, clip] = pick(joinedOn(card)) ?? []
    if (!brief || !clip) return undefined
    const places = [...piecesOf(clip).keys()]
    return withPieceMoved(brief, clip, pick(places)!, pick(places)!)
  },
  'a part of a clip': (card, pick) => {
    const [brief, clip] = pick(joinedOn(card)) ?? []
    return brief && clip && withPieceToggled(brief, clip, pick(piecesOf(clip))!)
  },
  'a part as a clip of its own': ({ brief, original }, pick) => {
    const pieces = (brief.results ?? []).flatMap(piecesOf)
    const apart = pick(pieces.flatMap((piece) => clipApart(brief, piece) ?? []))
    return apart && withMomentToggled(brief, apart, original)
  },
  'the old clips': ({ brief, original }) => {
    const areKept = keepsOldClips(brief)
    return areKept === undefined ? undefined : withOldClips(brief, !areKept, original)
  },
  'the single clips': ({ brief, original, projects }) => {
    const singles = singleClips(brief, original, projects)
    const areOut = areSinglesOut(brief, singles)
    return singles.length > 0
      ? withSinglesOut(brief, singles, !areOut, original, projects)
      : undefined
  },
  'a clip from before': ({ brief, original, projects, sets }, pick) => {
    const clip = pick(formerClips(original, sets, projects))
    return clip && withFormerToggled(brief, clip.projectId, sets)
  },
  'the shape of a clip from before': ({ brief, original, projects, sets }, pick) => {
    const back = formerClips(original, sets, projects).filter(({ projectId: id }) =>
      brief.clips?.some(({ projectId }) => projectId === id),
    )
    const clip = pick(back)
    return clip && withFormerShaped(brief, clip.projectId, pick(SHAPES)!, original, projects)
  },
  'a place among all clips': (card, pick) => {
    const plan = planOn(card)
    const clips = clipsThen(plan, card.projects)
    const places = [...clips.keys()]
    if (places.length < 2) return undefined
    return withClipMoved(plan, clips, pick(places)!, pick(places)!, card.sets.at(-1) ?? [])
  },
}
