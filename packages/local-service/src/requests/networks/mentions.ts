import type { Passage } from '@kavrix/request-reader'

import { wantsCutaway } from '../words/looks.ts'
import { NAMELESS } from './topic-passages.ts'

/** "Leave the interviewer in" */
const isKept = (before: string, after: string): boolean =>
  /\b(?:leave|keep)\b[^,.;:!?]{0,12}$/i.test(before) && /^ in\b/i.test(after)
/** "Questions stay in" */
const STAYING = /^ (?:can |should |must )?(?:stay|remain)s? in\b/i
const QUESTIONS = /^(?:(?:the|his|her|my) )?(?:interviewer(?:['’]s)? )?questions?$/i

/** "The wasps can go in, too" */
const ALLOWED =
  /^ (?:(?:can|may|could|should|must|has to|have to) (?:also )?(?:(?:go|come|stay|be) in|stay|be there)\b(?! out)|(?:is|are) (?:fine|ok(?:ay)?|welcome|allowed)\b)/i

/** "Don't cut anything out, also not the umbrellas" */
const SPARED_TOO =
  /\b(?:don't|do not|never|without) (?:cut|remove|take|drop|skip|leav|los)[^.!?]*\b(?:not|nor|even|especially) $/i

/** "Not only about goats" */
const NOT_ONLY = /\bnot (?:only|just|all)\b[^.,!?]{0,16}$/i

/** "Don't give away how the stories end" */
const GIVEN_AWAY = /\bgiv(?:e|ing) away $/i

/** "I ramble about the oven, that can be shorter" */
const RAMBLING = /\b(?:rambl\p{L}*|go(?:es)? on|drags?|talks?|speaks?)\b[^.!?]*$/iu
const SHORTENED =
  /^[^.!?]{0,4}\b(?:that|it|which) (?:can|could|should|may|might) be (?:\w+ ){0,2}(?:shorter|quicker)\b/i
/** "The first half, up to where the boat comes" */
const UNTIL = /\b(?:up to|until|till|as far as) (?:(?:about|around) )?(?:(?:where|when) )?$/i
/** "Before she falls asleep" */
const BEFORE = /\bbefore (?:i|we|he|she|they) $/i
/** "I want to show him when I go up at Easter", but not "show the moment when I fall" */
const OCCASION_AHEAD =
  /\b(?:show|play|give|tell|surprise) (?:it|this|that|him|her|them|everyone|people|my \p{L}+|our \p{L}+)\b[^.!?]*(?<!\b(?:moment|bit|part|scene|story) )\b(?:when|before) $/iu
/** "For the page where we sell the cheese" */
const PLACE =
  /\b(?:page|website|site|shop|stand|screen|channel|newsletter) (?:where|on which|that|which) (?:\w+ ){0,2}$/i

/** "Use the soil one as b-roll" */
const isLaidOver = (after: string): boolean =>
  /^(?: \p{L}+)? as /u.test(after) && wantsCutaway(after.slice(0, 30))

/** Whether something is only mentioned, though it looks like a topic. */
export const isMention = ({ part, text }: Passage, before: string, after: string): boolean =>
  NAMELESS.test(text) ||
  [GIVEN_AWAY, UNTIL, BEFORE, PLACE].some((words) => words.test(before)) ||
  (SHORTENED.test(after) && RAMBLING.test(before)) ||
  (STAYING.test(after) && (part === 'unwanted' || QUESTIONS.test(text))) ||
  (OCCASION_AHEAD.test(before) && /^(?:i|we)\b/i.test(text)) ||
  isKept(before, after) ||
  isLaidOver(after) ||
  (part === 'unwanted' && (ALLOWED.test(after) || SPARED_TOO.test(before) || NOT_ONLY.test(before)))
