import { ofEachText } from '@kavrix/request-reader'

/** Nobody's conversation has more messages that matter. */
const MOST_KEPT = 500

/** A conversation is gone through again with every message: the same words are read only once. */
export const readOnce = <Value>(read: (text: string) => Value): ((text: string) => Value) =>
  ofEachText(MOST_KEPT, read)
