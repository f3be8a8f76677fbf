/*
 * Builds the client calls that link, unlink and read a user's social network accounts. The general
 * connect call posts the sign-in's code and state as the caller gives them, while the desktop
 * YouTube call builds the state itself and turns a failure into an error with a small set of
 * codes. The video listing smooths over a missing answer and leaves out short videos.
 */
import type { SocialNetwork } from '@kavrix/service-records'

import { toApiError } from '../api-error.ts'
import type { ApiTransport } from '../api-transport.ts'
import { path } from './path.ts'
import { answerOnRefusal, isNotFound, refusedAnswerOf } from './refusals.ts'

/**
 * Maps server codes to the short codes callers see. The error's code type is derived from these
 * values, so a new entry widens it.
 */
const YOUTUBE_REFUSALS = {
  DesktopOAuthClientNotConfiguredException: 'not-configured',
  InvalidOauthCallbackException: 'invalid-callback',
  SocialNetworkChannelNotFound: 'no-channel',
} as const

type YoutubeRefusals = typeof YOUTUBE_REFUSALS

export class DesktopYoutubeConnectError extends Error {
  override readonly name = 'DesktopYoutubeConnectError'
  readonly code: YoutubeRefusals[keyof YoutubeRefusals] | 'unknown'

  constructor(failure: unknown) {
    // The failure can be of any kind, so it is first brought into the form of an ApiError. The
    // code is then taken from the first listed error and may be missing.
    const serverCode = refusedAnswerOf(toApiError(failure)).errors?.[0]?.code
    super(`The backend did not save the YouTube connection (${serverCode ?? 'no error code'})`, {
      cause: failure,
    })
    // The cast just satisfies the index type. A code that is missing or not in the table finds
    // nothing and becomes "unknown", while the message above still names the server's own code.
    this.code = YOUTUBE_REFUSALS[serverCode as keyof YoutubeRefusals] ?? 'unknown'
  }
}

export type DesktopYoutubeConnection = {
  userId: string
  code: string
  codeVerifier: string
  clientId: string
  redirectUri: string
}

/** A channel's video in the form of the older listing. */
export type ListedVideo = {
  id: string
  title: string
  /** A picture's address with the places "%{width}" and "%{height}". */
  thumbnail?: string
  duration?: number
  isShort?: boolean
}

export type ListedVideos = { videos: ListedVideo[]; nextPageToken?: string | null }

export function createConnectionsContext({ http }: Pick<ApiTransport, 'http'>) {
  return {
    async connect(
      network: SocialNetwork,
      code: string,
      state: string,
      codeVerifier?: string,
    ): Promise<void> {
      // Sent as query parameters, with an undefined body in the post below, and under the snake
      // case name that the callback uses for the verifier.
      const query = { code, state, code_verifier: codeVerifier }
      await http.post(path`socials/networks/oauth/${network}/callback`, undefined, { query })
    },

    /** Links the channel of a sign-in that the desktop application ran itself. */
    async connectYoutubeFromDesktop({
      userId,
      code,
      codeVerifier,
      clientId,
      redirectUri,
    }: DesktopYoutubeConnection): Promise<void> {
      // The state is the base64 form of a small query string: for user "u1" it encodes
      // "u=u1&o=desktop". The client id and redirect address go along because the desktop
      // application ran the sign-in with its own.
      const query = {
        code,
        state: btoa(`u=${userId}&o=desktop`),
        code_verifier: codeVerifier,
        client_id: clientId,
        redirect_uri: redirectUri,
      }
      await http
        .post('socials/networks/oauth/youtube/callback', undefined, { query })
        .catch((failure: unknown) => {
          throw new DesktopYoutubeConnectError(failure)
        })
    },

    async disconnect(network: SocialNetwork): Promise<void> {
      await http.delete(path`socials/networks/oauth/${network}`)
    },

    async getVideos(
      network: SocialNetwork,
      nextPageToken?: string,
      prevPageToken?: string,
    ): Promise<ListedVideos> {
      // A not-found refusal becomes null here, the same as an answer without a body, and other
      // failures still reject.
      const answer = await http
        .get<Partial<ListedVideos> | null>(path`socials/networks/${network}/videos`, {
          query: { nextPageToken, prevPageToken },
        })
        .then(({ data }) => data)
        .catch(answerOnRefusal(isNotFound, null))
      // Covers both sources of null with an empty listing, which carries no page token.
      if (!answer) return { videos: [] }
      // The spread keeps the page token, and the filtered list replaces the raw one. A video with
      // no isShort flag stays: of three videos marked true, false and unmarked, the last two
      // remain, so a page can hold fewer videos than the server sent.
      return { ...answer, videos: (answer.videos ?? []).filter(({ isShort }) => !isShort) }
    },
  }
}
