import type { Part } from '../../choosing/index.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import type { StoredMedia } from '../../media/media-record.ts'
import type { Present, Reading } from '../../requests/index.ts'
import type { Named } from '../../runs/asked/named.ts'
import type { Brief } from '../../runs/brief.ts'
import type { Foreseen } from '../../runs/foresight/fitted-plan.ts'
import type { MessagePart, StoredConversation } from '../conversation/conversation-shelf.ts'
import type { Asked, SpokenOf } from '../questions/questions-asked.ts'
import type { GivenTitle } from '../wish/clip-titles/titled.ts'
import type { Offer } from '../wish/offer.ts'
import type { ShapedWish } from '../wish/wish.ts'

/** What is to become of a message, before anybody knows what the videos hold of it */
export type Planned = { brief: Brief; named: Named }

/** Questions that are answered by what they mean, and perhaps by what videos say */
export type OpenQuestions = {
  questions: Reading[]
  /** What the message says beside them */
  beside: string
  media: string[]
  /** None unless somebody has listened to all of them. */
  heard: HeardVideo[]
  /** What there is: of an open plan, nothing else is offered. */
  state: Present['state']
  /** All that there are in the conversation, in the order in which people count them */
  films: string[]
  /** Whether the answer has room for buttons beside what else it shows */
  isOffered: boolean
  /** What it is to be about, and what is to stay out */
  about?: string[]
  /** The finished clip that shows most of a part, by its title */
  clipWith: (part: Part) => string | undefined
  /** The plan that is open */
  plan?: Brief
  /** What was told of the film before */
  toldParts: Part[]
  /** What the clips that are there show of it */
  shownParts: Part[]
  /** The clips in which somebody says all of these words, by their titles, and whether any says one */
  clipsSaying: (words: string[]) => { all: string[]; isAny: boolean }
  /** What somebody may order whose question about the price of further clips is answered */
  offer?: Offer
  before?: SpokenOf
  /** With what the answer quotes or found, where the film has answered */
  replyWith: (asked: Asked[], offers?: Offer[]) => Reply
}

/** What a message asks and tells beside its wish, and what is said to that */
export type Asides = Omit<
  OpenQuestions,
  'media' | 'heard' | 'films' | 'replyWith' | 'isOffered'
> & {
  told: (meant?: Asked[]) => string[]
}

/** What an answer is made for. */
export type Turn<Wished = ShapedWish> = {
  conversation: StoredConversation
  wish: Wished
  videos: StoredMedia[]
  language: string
  /** What has to be said of the latest message, whether or not it leads to a plan. */
  remarks: string[]
  /** What its plan leads to, once that was looked up */
  foreseen?: Foreseen
}

/** An answer in its parts, in their order. */
export type Draft = Pick<Reply, 'card' | 'ways' | 'titles' | 'isOfClips'> & {
  planned?: Planned
  /** It only asks what a film is to become about which somebody has ordered nothing. */
  isHelp?: boolean
  /** Said only where there is nothing else to say. */
  opening?: string
  told: string[]
  price?: string
  /** What somebody has asked or told beside their wish */
  asides?: Asides
  question?: string
}

/** What an answer says, before it is written out */
export type Words = Pick<Draft, 'opening' | 'told' | 'price' | 'question'>

export type Reply = {
  text: string
  /** The text in its parts, for whoever tells more with them */
  words?: Words
  /** What the film was asked about, where it has answered */
  ofFilm?: string
  /** Which parts of it the answer tells of */
  toldParts?: Part[]
  card?: MessagePart
  /** What else the message may mean: each takes the place of this answer. */
  ways?: Offer[]
  /** What clips are called from now on */
  titles?: GivenTitle[]
  /** The message may have wanted other clips than there are, whatever is answered. */
  isOfClips?: boolean
  /** Somebody has to look what the videos hold of it before it is shown. */
  planned?: Planned
  /** Somebody has to look for what they mean. */
  open?: OpenQuestions
}
