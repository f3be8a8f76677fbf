import type { Part } from '../choosing/index.ts'
import type { HeardVideo } from '../media/heard-video.ts'
import type { StoredMedia } from '../media/media-record.ts'
import type { AskedTopic, Reading } from '../requests/index.ts'
import type { Brief } from '../runs/brief.ts'
import type { RunFilm } from '../runs/run-film.ts'
import type { Asides } from './asides.ts'
import type { ShapedWish } from './brief-writing.ts'
import type { MessagePart, StoredConversation } from './conversation-shelf.ts'
import type { Asked } from './questions-asked.ts'

/** A topic that nobody names in videos that were heard, and what may be shown of them. */
export type Unheard = { topic: AskedTopic; brief: Brief; film: RunFilm }

/** A button with what it says for the person */
export type Offer = { label: string; reply: string }

/** Questions that are answered by what they mean, and perhaps by what videos say */
export type OpenQuestions = {
  questions: Reading[]
  media: string[]
  /** None unless somebody has listened to all of them. */
  heard: HeardVideo[]
  /** There are finished clips, and no open plan. */
  isDone: boolean
  /** The finished clip that shows most of a part, by its title */
  clipWith: (part: Part) => string | undefined
  /** What somebody may order whose question about the price of further clips is answered */
  offer?: Offer
  replyWith: (asked: Asked[]) => Reply
}

/** What an answer is made for. */
export type Turn<Wished = ShapedWish> = {
  conversation: StoredConversation
  wish: Wished
  videos: StoredMedia[]
  language: string
  /** What has to be said of the latest message, whether or not it leads to a plan. */
  remarks: string[]
}

/** An answer in its parts, in their order. */
export type Draft = Pick<Reply, 'card'> & {
  unheard?: Unheard
  /** Said only where there is nothing else to say. */
  opening?: string
  told: string[]
  price?: string
  /** What somebody has asked or told beside their wish */
  asides?: Asides
  doubt?: string[]
  question?: string
}

export type Reply = {
  text: string
  card?: MessagePart
  /** What nobody names may be told in other words: somebody has to look for what it means. */
  unheard?: Unheard | OpenQuestions
}
