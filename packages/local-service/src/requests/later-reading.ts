import {
  type Act,
  type MarkedPassage,
  messageReadingOf,
  type Present,
  type Subject,
} from '@kavrix/request-reader'
import type { Aspect } from '@kavrix/service-records'

import { plainMarksIn } from './marked/plain-marks.ts'
import { ownReplyIn } from './own-replies.ts'
import { namesBrand } from './words/brand.ts'
import { type AskedColor, colorIn, type Looks, looksIn } from './words/looks.ts'
import { withoutScript } from './words/message-text.ts'
import { inEnglish, isForeign } from './words/own-sentences.ts'

/** What a message says of a plan or of its results: what its words count for, and nothing else. */
export type LaterReading = {
  text: string
  /** What it does to what there is. */
  acts: Act[]
  /** What it is about beside that: a shape, a way to make it, captions, sound… */
  subjects: Subject[]
  /** Words that count for something, with where they stand in the text. */
  passages: MarkedPassage[]
  looks: Looks & AskedColor
  isForeign: boolean
  /** It may well mean something else. */
  isDoubtful: boolean
  /** The same plan is wanted once more, whether it was carried out or not. */
  isAgain?: boolean
  /** "Never mind" */
  isEnd?: boolean
}

const SHAPES: Partial<Record<Subject, Aspect>> = { upright: '9:16', wide: '16:9', square: '1:1' }
const UPRIGHT_THERE = /\b(?:tiktok|reels?|shorts)\b/i
const LEVELS: Partial<Record<Subject, string>> = { fast: 'basic', professional: 'advanced' }

/** Shape and way are learnt: "not the professional one" wants the other. */
function looksOf(text: string, subjects: Subject[]): LaterReading['looks'] {
  const { aspect, ...looks } = looksIn(text)
  const isOfBrand = namesBrand(text) && !/\bprofessional\b/i.test(text)
  return {
    ...looks,
    ...colorIn(text),
    aspect:
      subjects.flatMap((subject) => SHAPES[subject] ?? [])[0] ??
      (aspect === 'own' ? aspect : UPRIGHT_THERE.test(text) ? '9:16' : undefined),
    // Whoever names their brand is told first what it costs.
    level: isOfBrand ? undefined : subjects.flatMap((subject) => LEVELS[subject] ?? [])[0],
  }
}

function read(message: string, present: Present): LaterReading {
  const text = withoutScript(inEnglish(message)).replaceAll(/(?:https?:\/\/|www\.)\S+/g, ' ')
  const own = ownReplyIn(message)
  if (own) {
    const { looks, acts, passages, isAgain, isEnd } = own
    const known = { ...looksOf('', []), ...looks }
    const sure = { subjects: [], isForeign: false, isDoubtful: false }
    return { text, acts, passages, looks: known, ...sure, isAgain, isEnd }
  }
  const reading = messageReadingOf(text, present)
  const { acts = [], subjects = [], passages = [], likelihood = 0 } = reading ?? {}
  return {
    text,
    acts,
    subjects,
    passages: plainMarksIn(passages, text),
    looks: looksOf(text, subjects),
    isForeign: isForeign(text),
    isDoubtful: likelihood < DOUBTFUL,
  }
}

/** Of those that are less likely, half were misread. */
const DOUBTFUL = 0.07

/** Nobody needs more letters to say what they want. */
const MOST_LETTERS = 8_000

export const laterReadingOf = (message: string, present: Present): LaterReading =>
  read(message.slice(0, MOST_LETTERS).replace(/ {2,}/g, ' '), present)
