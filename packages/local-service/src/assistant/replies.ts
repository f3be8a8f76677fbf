import { readFileSync } from 'node:fs'

import type { Aspect } from '@kavrix/service-records'

import type { Form } from '../requests/index.ts'
import type { Goal } from '../runs/brief.ts'

/** What nobody plans, and people do by hand once it is made. */
type ByHand =
  | 'captions'
  | 'cut'
  | 'frame'
  | 'given'
  | 'sequence'
  | 'slow'
  | 'split'
  | 'sound'
  | 'title'
  | 'words'

type Replies = Record<
  | 'askForVideo'
  | 'help'
  | 'helpQuestion'
  | 'summaryTitle'
  | 'untitledTake'
  | 'again'
  | 'noted'
  | 'amended'
  | 'amendedTo'
  | 'next'
  | 'nextAs'
  | 'changing'
  | 'stays'
  | 'change'
  | 'changeSummary'
  | 'changeWithMaterial'
  | 'cutaway'
  | 'changed'
  | 'nothingChanged'
  | 'noRoom'
  | 'unknownProject'
  | 'working'
  | 'tooShort'
  | 'partlyDelivered'
  | 'mute'
  | 'retitled'
  | 'unchanged'
  | 'nothingLeft'
  | 'sameAgain'
  | 'beyond'
  | 'uncounted'
  | 'longClip'
  | 'leftAside'
  | 'taste'
  | 'later'
  | 'foreign'
  | 'doubtful'
  | 'instead'
  | 'keepsAll'
  | 'oneLength'
  | 'oneShape'
  | 'whichClips'
  | 'ums'
  | 'anyResult'
  | 'logo'
  | 'fastLook'
  | 'wholeTopic'
  | 'cannotChange'
  | 'forCredits',
  string
> & {
  questions: Record<
    'topic' | 'goal' | 'extent' | 'count' | 'level' | 'family' | 'color',
    { text: string; options: object[] }
  >
  /** Offered for a video of a few minutes. */
  fewClips: object[]
  briefs: Record<Goal | 'summary' | 'pauseless' | 'retakeless', string>
  /** What a plan makes, as it was understood. */
  plans: Record<
    | 'clip'
    | 'clips'
    | 'teaser'
    | 'summary'
    | 'some'
    | 'within'
    | 'another'
    | 'shared'
    | 'pauseless'
    | 'retakeless'
    | 'whole'
    | 'wholes'
    | 'joined'
    | 'topic'
    | 'strongest'
    | 'even'
    | 'length'
    | 'lengths'
    | 'more'
    | 'new'
    | 'each'
    | 'without'
    | 'place'
    | 'placeLeftOut',
    string
  >
  /** Answers to what changes no plan. */
  asides: Record<
    | 'thanks'
    | 'praise'
    | 'dislike'
    | 'missed'
    | 'wrongVideo'
    | 'cancel'
    | 'cost'
    | 'costOfOne'
    | 'back'
    | 'deleted'
    | 'question'
    | 'already'
    | 'told'
    | 'unclear'
    | 'notChosen'
    | 'oneByOne',
    string
  >
  /** What people ask of the application, of a plan or of its results. */
  answers: Record<
    | 'ways'
    | 'cheaper'
    | 'costOfAny'
    | 'planStays'
    | 'playable'
    | 'again'
    | 'paid'
    | 'files'
    | 'language'
    | 'private'
    | 'later'
    | 'best'
    | 'post'
    | 'photo'
    | 'why',
    string
  > &
    Record<'wait' | 'publish' | 'place' | 'inside', Record<'before' | 'done', string>> & {
      number: Record<'known' | 'open', string>
      length: Record<'one' | 'each' | 'open', string>
      start: Record<'none' | 'plan' | 'done', string>
    }
  /** What a plan costs, told with each. */
  price: Record<'some' | 'none', string>
  /** Where somebody has told how many credits they allow. */
  limit: Record<'some' | 'none' | 'fast', string>
  /** How much of a plan is there already: that costs nothing. */
  known: Record<'some' | 'all', string>
  /** Which of the finished clips a plan changes, and what of them, and which give way to new ones. */
  those: Record<'all' | 'both' | 'some' | 'length' | 'lengths' | 'replaced' | 'gone', string>
  /** How a plan is carried out, where a message has changed that. */
  ways: Record<'advanced' | 'basic', string>
  /** Where it is done, and what there is to say of it before. */
  tools: Record<ByHand | 'delete' | 'join' | 'editor', string>
  planned: Record<ByHand | 'editor', string>
  kinds: Record<Form, string>
  shapes: Record<Aspect, string>
  delivered: Record<'one' | 'many', string>
  /** Which of the person's own pictures and clips a plan shows. */
  material: Record<'some' | 'many', string>
  /** Why a run stopped that its video was taken from. */
  lost: Record<'deleted' | 'unreadable', string>
  remarks: Record<'topic' | 'pauses', Record<'none' | 'some', string>> & {
    topic: { meant: string }
    unwanted: string
  } & Record<'short' | 'repeats', Record<'one' | 'many', string>> &
    Record<'silent' | 'unknown-language', Record<'all' | 'some', string>> &
    Record<'retakes', Record<'none' | 'one' | 'many' | 'saved', string>> &
    Record<'questions', Record<'leftOut' | 'only', string>> & { barred: string }
  /** How a plan falls short of a wish, because of what the video holds. */
  truth: Record<'more' | 'fitting' | 'topic', Record<'none' | 'one' | 'few', string>> & {
    exhausted: string
    /** What the likeliest passages are offered with, where nobody names a topic. */
    offers: Record<'meant' | 'none' | 'other', string>
    offer: string
  }
  skills: string[]
}

export const REPLIES = JSON.parse(
  readFileSync(new URL('../../content/replies.json', import.meta.url), 'utf8'),
) as Replies

/** A text with its values in their places */
export const filled = (text: string, values: Record<string, string | number>): string =>
  text.replace(/\{(\w+)\}/g, (_, name: string) => String(values[name] ?? ''))
