/*
 * Builds the client calls for scheduled publications: listing those in a range, reading one,
 * cancelling, asking for a platform's limits and republishing. The reads check their answer
 * against a schema before the caller sees it, and the two listings then unwrap the array from its
 * envelope. Cancelling is the one call here that translates a failure into an error class of its
 * own.
 */
import {
  publicationDetailSchema,
  publicationLimitsSchema,
  type PublicationPlatform,
  republishablePublicationsSchema,
  scheduledPublicationsSchema,
} from '@kavrix/service-records'
import type { SocialNetwork } from '@kavrix/service-records'

import { checkedBy } from '../answer.ts'
import { ApiError } from '../api-error.ts'
import type { ApiTransport } from '../api-transport.ts'
import { path } from './path.ts'

/**
 * Lets a caller recognise by class that it came too late to cancel, and keeps the publication's id
 * and the original failure as the cause.
 */
export class PublicationNotCancellableError extends Error {
  override readonly name = 'PublicationNotCancellableError'
  readonly publicationId: string

  constructor(publicationId: string, cause?: unknown) {
    super(`Publication ${publicationId} was already dispatched and cannot be cancelled`, { cause })
    this.publicationId = publicationId
  }
}

export function createCalendarContext({ http }: Pick<ApiTransport, 'http'>) {
  return {
    getPublications: (from: string, to: string) =>
      http
        .get('socials/publications', { query: { from, to } })
        .then(checkedBy(scheduledPublicationsSchema))
        .then(({ schedulePublications }) => schedulePublications),

    getPublication: (publicationId: string) =>
      http
        .get(path`socials/publications/${publicationId}`)
        .then(checkedBy(publicationDetailSchema)),

    async deletePublication(publicationId: string): Promise<void> {
      await http.delete(path`socials/publications/${publicationId}`).catch((failure: unknown) => {
        // Status and code must both match. A 409 with another code, or a failure that is not an
        // ApiError, does not count as dispatched.
        const isDispatched =
          failure instanceof ApiError &&
          failure.status === 409 &&
          failure.code === 'SchedulePublicationNotCancellableException'
        // Both branches throw, so the method resolves just when the delete succeeded, and other
        // failures pass through as the same object.
        throw isDispatched ? new PublicationNotCancellableError(publicationId, failure) : failure
      })
    },

    getPublicationLimits: (platform: PublicationPlatform, scheduleAt?: string) =>
      http
        .get('socials/publications/limits', { query: { platform, scheduleAt } })
        .then(checkedBy(publicationLimitsSchema)),

    getRepublishablePublications: (socialNetwork: SocialNetwork) =>
      http
        .get('socials/publications/republishable', { query: { socialNetwork } })
        .then(checkedBy(republishablePublicationsSchema))
        .then(({ publications }) => publications),

    // Drops the answer, so a caller that needs the new state has to read it again.
    async republishPublication(publicationId: string, scheduleAt?: string): Promise<void> {
      await http.post(path`socials/publications/${publicationId}/republish`, { scheduleAt })
    },
  }
}
