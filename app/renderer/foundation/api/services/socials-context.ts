/*
 * Talks to the service about connected social networks: their videos, imports from them,
 * publications and whether Instagram is available. Answers are checked against a schema where
 * their content is used. The three ways to start an import share startImport, which turns whatever
 * goes wrong, a mismatched answer included, into a SocialImportError with a code from a closed
 * list. Elsewhere a refusal that has a plain meaning becomes an ordinary answer, such as an empty
 * page for a network without videos.
 */
import { publishedPublicationsSchema } from '@kavrix/service-records'
import {
  type ChannelVideoPage,
  channelVideoPageSchema,
  networkConnectionsSchema,
  type SocialImportDetails,
  socialImportDetailsSchema,
  type SocialImportOptions,
  socialImportSchema,
  socialImportStartSchema,
} from '@kavrix/service-records'
import type { SocialNetwork } from '@kavrix/service-records'

import { checkedBy } from '../answer.ts'
import { toApiError } from '../api-error.ts'
import type { ApiTransport } from '../api-transport.ts'
import { path } from './path.ts'
import { answerOnRefusal, isNotFound, refusedAnswerOf } from './refusals.ts'

/**
 * Serves both as the type's source and as the list searched at run time, so a new code is added
 * here once. A server code missing from it reaches callers as UNKNOWN, or as TOO_MANY_IMPORTS
 * under status 429.
 */
const SOCIAL_IMPORT_ERROR_CODES = [
  'VOD_NOT_READY',
  'TOO_LONG',
  'TOO_LARGE',
  'NOT_IMPORTABLE',
  'NEEDS_ORIGINAL_FILE',
  'UNSUPPORTED_URL',
  'TOO_MANY_IMPORTS',
  'SOCIAL_NETWORK_DISCONNECTED',
  'VOD_NOT_FOUND',
  'INVALID_RANGE',
  'INVALID_KIND',
  'IMPORT_NOT_FAILED',
] as const
export type SocialImportErrorCode = (typeof SOCIAL_IMPORT_ERROR_CODES)[number] | 'UNKNOWN'

export class SocialImportError extends Error {
  override readonly name = 'SocialImportError'
  readonly code: SocialImportErrorCode
  readonly details: SocialImportDetails

  constructor(failure: unknown) {
    const error = toApiError(failure)
    const { code: bodyCode, errors = [] } = refusedAnswerOf(error)
    // The first entry of `errors` goes before the code of the body, and that before the code of
    // the error itself.
    const code = importCodeOf(errors[0]?.code ?? bodyCode ?? error.code, error.status)
    super(`The import was refused (${code})`, { cause: failure })
    this.code = code
    // An entry without details gives an empty object, so callers can read `details` without a
    // check.
    this.details = socialImportDetailsSchema.parse(errors[0]?.details)
  }
}

export function createSocialsContext({ http }: Pick<ApiTransport, 'http'>) {
  const startImport = (importPath: string, body?: unknown) =>
    http
      .post(importPath, body)
      .then(checkedBy(socialImportStartSchema))
      .catch((failure: unknown) => {
        throw new SocialImportError(failure)
      })

  return {
    listConnections: () =>
      http.get('socials/connections').then(checkedBy(networkConnectionsSchema)),

    async listVideos(
      network: SocialNetwork,
      { type, pageToken }: { type?: string; pageToken?: string | null } = {},
    ): Promise<ChannelVideoPage> {
      // The page token is called `nextPageToken` in the query as well as in the answer; the
      // parameter `pageToken` is the one taken from the previous page.
      const { videos, nextPageToken } = await http
        .get(path`socials/networks/${network}/videos`, {
          query: { type, nextPageToken: pageToken },
        })
        .then(checkedBy(channelVideoPageSchema))
        .catch(answerOnRefusal(isNotFound, { videos: [], nextPageToken: null }))
      // Shorts are taken out after paging, so a page can be shorter than the service sent it, or
      // empty while `nextPageToken` still leads on. An empty list is thus no sign of the end.
      return { videos: videos.filter(({ isShort }) => !isShort), nextPageToken }
    },

    importVideo: (network: SocialNetwork, videoId: string, options: SocialImportOptions = {}) =>
      startImport(path`socials/connections/${network}/videos/${videoId}/imports`, options),

    importFromUrl: (url: string, options: Omit<SocialImportOptions, 'kind'> = {}) =>
      startImport('socials/imports', { url, ...options }),

    retryImport: (importId: string) => startImport(path`socials/imports/${importId}/retry`),

    /** The publishing screens know the form of the request. */
    publishRender: (request: Readonly<Record<string, unknown>>) =>
      http
        .post('socials/publications', request)
        .then(checkedBy(publishedPublicationsSchema))
        .then(({ publications }) => publications),

    // Asks for the limits but drops their content: that they are answered means yes, and a refusal
    // with this one code means no.
    isInstagramSwitchedOn: (): Promise<boolean> =>
      http
        .get('socials/publications/limits', { query: { platform: 'INSTAGRAM_REEL' } })
        .then(() => true)
        .catch(answerOnRefusal(({ code }) => code === 'UnsupportedSocialNetworkException', false)),

    getImport: (importId: string) =>
      http.get(path`socials/imports/${importId}`).then(checkedBy(socialImportSchema)),
  }
}

/**
 * A known code wins over the status: 429 with TOO_LARGE stays TOO_LARGE, while 429 with an
 * unlisted code or none becomes TOO_MANY_IMPORTS. The exception's name is translated first because
 * it is not in the list under that spelling.
 */
function importCodeOf(serverCode: string, status: number): SocialImportErrorCode {
  if (serverCode === 'SocialNetworkDisconnectedException') return 'SOCIAL_NETWORK_DISCONNECTED'
  const known = SOCIAL_IMPORT_ERROR_CODES.find((code) => code === serverCode)
  return known ?? (status === 429 ? 'TOO_MANY_IMPORTS' : 'UNKNOWN')
}

/** The channel's connection no longer works and has to be made again. */
export function isSocialNetworkDisconnectedError(failure: unknown): boolean {
  const { status, code, errors } = toApiError(failure)
  // Both conditions must hold; the same code under a status other than 409 gives false here.
  return status === 409 && (errors[0]?.code ?? code) === 'SocialNetworkDisconnectedException'
}
