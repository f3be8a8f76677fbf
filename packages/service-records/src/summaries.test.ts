/*
 * Feeds sparse or odd answers to the functions that make users and summaries from them, and pins
 * the fallback of each field. Values outside the known sets must end as null, undefined or a
 * broader status instead of throwing. The collection and project fixtures are cast, so they can
 * leave out fields that their types demand.
 */
import { expect, test } from 'vitest'

import { userOf } from './accounts/user.ts'
import { type CollectionAnswer, collectionSummaryOf } from './projects/collection.ts'
import {
  isProjectInProgress,
  isProjectSettled,
  type Project,
  projectSummaryOf,
} from './projects/project.ts'
import { renderCapabilities } from './projects/render.ts'

test('a user has a connection or null for every network', () => {
  // The status `REVOKED` has to come out as `INVALID`, and the null name as undefined.
  const twitch = { id: 'twitch', name: null, status: 'REVOKED', canPublish: false }
  const user = userOf({
    userId: 'u',
    email: 'sam@kavrix.test',
    username: 'Sam',
    profilePicture: '',
    createdAt: '',
    preferences: { accountIntent: 'FUN', contentType: 'PAINTER', nps: true },
    socialNetworks: [twitch],
  })
  expect(user.src).toBeUndefined()
  // `toEqual` treats an undefined key like a missing one, so `contentType` may be either, whereas
  // `accountIntent` has to be null.
  expect(user.preferences).toEqual({ nps: true, accountIntent: null, contentType: undefined })
  expect(user.socialNetworks).toEqual({
    youtube: null,
    tiktok: null,
    instagram: null,
    twitch: {
      id: 'twitch',
      name: undefined,
      displayName: undefined,
      profilePictureUrl: '',
      status: 'INVALID',
      canPublish: false,
    },
  })
})

test('a collection is done when any part of it is', () => {
  const collection = { posterUrl: null, status: 'PARTIAL' } as CollectionAnswer
  expect(collectionSummaryOf(collection)).toMatchObject({ status: 'COMPLETED', thumbnails: [] })
  // The spread keeps the null poster and replaces only the status.
  expect(collectionSummaryOf({ ...collection, status: 'CANCELLED' }).status).toBe('FAILED')
})

test('a project shows what is known of it', () => {
  // A width of 0 is enough to leave the project without a canvas, although the height is known.
  const project = { projectId: 'p', type: 'CLIP', width: 0, height: 1080 } as Project
  expect(projectSummaryOf(project, ['no document'])).toMatchObject({
    canvas: null,
    data: null,
    originType: 'CLIPS',
    status: 'COMPLETE',
    folderId: null,
  })
  const odd = { ...project, width: 1920, type: 'VIDEO_EDIT', status: 'SLEEPING' }
  // An unknown status gives undefined, unlike the missing one above, which counts as `COMPLETE`. A
  // plain object is kept as data, where the array became null.
  expect(projectSummaryOf(odd, { version: 1 })).toMatchObject({
    canvas: { width: 1920, height: 1080 },
    data: { version: 1 },
    originType: 'FULL',
    status: undefined,
  })
  expect([isProjectInProgress('SMART_EDITING'), isProjectSettled('BUILDING')]).toEqual([
    true,
    false,
  ])
  expect(renderCapabilities(odd)).toMatchObject({ qualityOptions: [1080], fpsOptions: [30, 60] })
})
