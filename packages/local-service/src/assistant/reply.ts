import type { AskedTopic } from '../requests/index.ts'
import type { Brief } from '../runs/brief.ts'
import type { RunFilm } from '../runs/run-film.ts'
import type { MessagePart } from './conversation-shelf.ts'

/** A topic that nobody names in videos that were heard, and what may be shown of them. */
export type Unheard = { topic: AskedTopic; brief: Brief; film: RunFilm }

export type Reply = {
  text: string
  card?: MessagePart
  /** What nobody names may be told in other words: somebody has to look for it. */
  unheard?: Unheard
}
