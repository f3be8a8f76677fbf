import { wantsNoPauses, wantsNoRetakes, wantsSummary } from './asked-form.ts'
import { type AskedLength, askedLengthOf } from './asked-length.ts'
import { type AskedTopic, askedTopicOf } from './asked-topic.ts'

/** What a request says of the clips that it wants. */
export type Asked = {
  topic?: AskedTopic
  length?: AskedLength
  /** One clip that is put together from all parts of the video. */
  isSummary: boolean
  isPauseless: boolean
  isRetakeless: boolean
}

const LINK = /https?:\/\/\S+/g

export function askedOf(request: string): Asked {
  const [firstLine = ''] = request.split('\n')
  // What follows a request that ends in a colon is quoted, like a recording's script.
  const own = (firstLine.trimEnd().endsWith(':') ? firstLine : request).replace(LINK, ' ')
  const isSummary = wantsSummary(own)
  return {
    topic: askedTopicOf(own),
    length: askedLengthOf(own, isSummary),
    isSummary,
    isPauseless: wantsNoPauses(own),
    isRetakeless: wantsNoRetakes(own),
  }
}
