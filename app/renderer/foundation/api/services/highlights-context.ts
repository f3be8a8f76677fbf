import {
  type HighlightMoments,
  highlightMomentsSchema,
  type NewMoment,
} from '@kavrix/service-records'

import { checkedBy } from '../answer.ts'
import type { ApiError } from '../api-error.ts'
import type { ApiTransport } from '../api-transport.ts'
import { path } from './path.ts'
import { answerOnRefusal, AreaRefusal, refusalMapper, withFailures } from './refusals.ts'

const NOT_FOUND_CODE = 'HighlightNotFoundException'

const HIGHLIGHT_ERROR_CODES = [
  NOT_FOUND_CODE,
  'HighlightMediaNotFoundException',
  'MediaNotHighlightableException',
  'MediaTooShortForHighlightsException',
  'InvalidHighlightRequestException',
  'InvalidHighlightMomentException',
  'TooManyHighlightMomentsException',
  'HighlightMomentNotFoundException',
]

export class HighlightError extends AreaRefusal {
  override readonly name = 'HighlightError'

  constructor(error: ApiError) {
    super('Highlights', error)
  }
}

export function createHighlightsContext({ http }: Pick<ApiTransport, 'http'>) {
  const operations = {
    /** Null while nobody asked for the highlights of this media. */
    findOfMedia: (mediaId: string): Promise<HighlightMoments | null> =>
      http
        .get('highlights', { query: { mediaId } })
        .then(checkedBy(highlightMomentsSchema))
        .catch(answerOnRefusal(({ code }) => code === NOT_FOUND_CODE, null)),

    /** Answers all moments, as does their deletion. */
    addMoment: (highlightId: string, moment: NewMoment) =>
      http
        .post(path`highlights/${highlightId}/moments`, moment)
        .then(checkedBy(highlightMomentsSchema)),

    deleteMoment: (highlightId: string, momentId: string) =>
      http
        .delete(path`highlights/${highlightId}/moments/${momentId}`)
        .then(checkedBy(highlightMomentsSchema)),
  }
  return withFailures(
    operations,
    refusalMapper(HIGHLIGHT_ERROR_CODES, (error) => new HighlightError(error)),
  )
}
