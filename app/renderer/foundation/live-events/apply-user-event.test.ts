/*
 * Feeds user events to `applyUserEvent` and checks what becomes of a TanStack Query cache: which
 * entries are merged, removed or marked stale. A test seeds the keys it cares about, applies
 * events and reads back the data or the stale flag. Nothing observes these queries, so marking one
 * stale does not fetch it and the flag stays visible. Cache, version map and event counter are new
 * for each test.
 */
import { QueryClient, type QueryKey } from '@tanstack/react-query'
import { beforeEach, describe, expect, test } from 'vitest'

import type { UserEvent, UserEventBody } from '../api/index.ts'
import { applyUserEvent } from './apply-user-event.ts'

let cache: QueryClient
/**
 * Shared by the events of one test, so that a later event can be compared with those applied
 * before it.
 */
let versions: Map<string, number>
let lastVersion: number

beforeEach(() => {
  cache = new QueryClient()
  versions = new Map()
  lastVersion = 0
})

/**
 * `data` is spread last, so a test can set its own `version`; otherwise the counter makes each
 * event newer than the one before. The counter does not take over a given version: after a first
 * event with version 5, the next automatic one is 2.
 */
function apply(type: UserEvent['type'], data: object): void {
  lastVersion += 1
  applyUserEvent(cache, versions, { type, data: { version: lastVersion, ...data } } as UserEvent)
}

/**
 * Undefined means that the cache has no such entry, which differs from an entry that is still
 * fresh.
 */
function isStale(queryKey: QueryKey): boolean | undefined {
  return cache.getQueryState(queryKey)?.isInvalidated
}

const media = (fields: Partial<UserEventBody<'media.updated'>>) => ({
  mediaId: 'm1',
  status: 'READY',
  playable: true,
  ...fields,
})

/**
 * One page in the shape of an infinite query. Items start out named 'old', so a merge shows in the
 * name; without ids it is a page with no media, not a list with no pages.
 */
const library = (...mediaIds: string[]) => ({
  pages: [{ media: mediaIds.map((mediaId) => ({ mediaId, name: 'old' })), nextCursor: null }],
  pageParams: [null],
})

const libraryKey = (projectId: string, kind: string) => ['media', 'library', projectId, kind, '']

describe('versions', () => {
  test('an older event of the same type and entity changes nothing', () => {
    cache.setQueryData(['renders', 'r1'], { id: 'r1', status: 'QUEUED' })
    apply('render.updated', { id: 'r1', status: 'READY', version: 5 })
    // Version 4 comes after 5, so the render must not fall back from READY.
    apply('render.updated', { id: 'r1', status: 'RENDERING', version: 4 })
    expect(cache.getQueryData(['renders', 'r1'])).toMatchObject({ status: 'READY' })
  })

  test('are held for each type by itself', () => {
    cache.setQueryData(['transcripts', 'media', 'm1'], {})
    apply('media.updated', media({ version: 9 }))
    // Both events concern `m1`, yet version 4 must count although the media event had 9, because
    // only versions of the same type are compared.
    apply('media.transcript', { mediaId: 'm1', status: 'COMPLETED', version: 4 })
    expect(isStale(['transcripts', 'media', 'm1'])).toBe(true)
  })
})

describe('a changed media item', () => {
  test('is merged wherever it is listed, without what the event does not know', () => {
    cache.setQueryData(['media', 'm1'], { mediaId: 'm1', name: 'old', durationMs: 10 })
    cache.setQueryData(libraryKey('p1', 'VIDEO'), library('m0', 'm1'))
    // A null duration means that the event does not know it, so the cached 10 survives. The item
    // is still marked stale, while the new name shows at once in the entry and in the library
    // page.
    apply('media.updated', media({ name: 'new', durationMs: null }))
    expect(cache.getQueryData(['media', 'm1'])).toMatchObject({ name: 'new', durationMs: 10 })
    expect(isStale(['media', 'm1'])).toBe(true)
    expect(cache.getQueryData(libraryKey('p1', 'VIDEO'))).toMatchObject({
      pages: [{ media: [{ name: 'old' }, { name: 'new' }] }],
    })
  })

  test('leaves the library of a project it no longer belongs to', () => {
    cache.setQueryData(libraryKey('p1', 'VIDEO'), library('m1'))
    cache.setQueryData(libraryKey('p2', 'VIDEO'), library('m1'))
    // The event lists only `p2`, so the item leaves the page of `p1`, which stays behind empty,
    // and remains in that of `p2`.
    apply('media.updated', media({ projectIds: ['p2'] }))
    expect(cache.getQueryData(libraryKey('p1', 'VIDEO'))).toEqual(library())
    expect(cache.getQueryData(libraryKey('p2', 'VIDEO'))).toMatchObject({
      pages: [{ media: [{ mediaId: 'm1' }] }],
    })
  })

  test('disappears everywhere once it is deleted', () => {
    cache.setQueryData(['media', 'm1'], { mediaId: 'm1' })
    cache.setQueryData(libraryKey('p1', 'VIDEO'), library('m1', 'm2'))
    // A deleted item loses its own entry altogether, while the library page stays and keeps its
    // other item.
    apply('media.updated', media({ status: 'DELETED' }))
    expect(cache.getQueryData(['media', 'm1'])).toBeUndefined()
    expect(cache.getQueryData(libraryKey('p1', 'VIDEO'))).toEqual(library('m2'))
  })

  test('refreshes only the library page that it is about to join', () => {
    const keys = [libraryKey('p1', 'VIDEO'), libraryKey('p1', 'AUDIO'), libraryKey('p2', 'VIDEO')]
    for (const key of keys) cache.setQueryData(key, library('m2'))
    // `m1` is in none of the three pages. Only the first matches both the kind and the project, so
    // it alone has to be fetched again to show the item.
    apply('media.updated', media({ contentKind: 'VIDEO', projectIds: ['p1'] }))
    expect(keys.map(isStale)).toEqual([true, false, false])
  })

  test('shows import progress that never runs backwards within one phase', () => {
    const progress = (status: string, percent: number) => {
      apply('media.updated', media({ import: { status, percent } }))
      return cache.getQueryData<{ percent: number }>(['social-imports', 'progress', 'm1'])?.percent
    }
    // The calls run from left to right, so their order is the order of the events. 30 after 40 is
    // held at 40 while DOWNLOADING goes on; READY begins another phase, where 30 is accepted.
    expect([
      progress('DOWNLOADING', 40),
      progress('DOWNLOADING', 30),
      progress('READY', 30),
    ]).toEqual([40, 40, 30])
  })
})

describe('a run', () => {
  test('is merged while it goes on, and fetched again once it has ended', () => {
    cache.setQueryData(['agentruns', 'r1'], { runId: 'r1', status: 'QUEUED', projectIds: ['p1'] })
    // The two nulls are treated differently: `projectIds` keeps its cached list, while `reason` is
    // stored as null.
    apply('run.updated', { runId: 'r1', status: 'RUNNING', projectIds: null, reason: null })
    expect(cache.getQueryData(['agentruns', 'r1'])).toMatchObject({
      status: 'RUNNING',
      projectIds: ['p1'],
      reason: null,
    })
    expect(isStale(['agentruns', 'r1'])).toBe(false)
    // FAILED ends the run, so merging is no longer enough and the entry is marked stale. RUNNING
    // above left it fresh.
    apply('run.updated', { runId: 'r1', status: 'FAILED' })
    expect(isStale(['agentruns', 'r1'])).toBe(true)
  })
})

describe('a conversation', () => {
  const key = ['assistant', 'conversations', 'c1']
  const cached = { conversationId: 'c1', title: 'Cuts', messages: [{ seq: 3 }], activeRunId: null }
  const update = { conversationId: 'c1', lastSeq: 4, activeRunId: 'r1' }

  test('learns of its run at once and is fetched for new messages', () => {
    cache.setQueryData(key, cached)
    // The cached messages already reach `seq` 3, so this event only brings the active run. The
    // next one announces 4, which the cache lacks, and that makes the conversation stale.
    apply('conversation.updated', { ...update, lastSeq: 3 })
    expect(cache.getQueryData(key)).toMatchObject({ activeRunId: 'r1' })
    expect(isStale(key)).toBe(false)
    apply('conversation.updated', update)
    expect(isStale(key)).toBe(true)
  })

  test('is left alone while its own turn streams', () => {
    cache.setQueryData(key, cached)
    // The same update that made the conversation stale above now must not, because a streaming
    // turn is present in the cache for `c1`.
    cache.setQueryData(['assistant-turn', 'c1'], { status: 'streaming' })
    apply('conversation.updated', update)
    expect(isStale(key)).toBe(false)
  })

  test('moves up the list through a fresh one, unless it already leads it', () => {
    const listKey = ['assistant', 'conversation-list']
    const listOf = (...ids: string[]) => ({
      pages: [{ conversations: ids.map((conversationId) => ({ conversationId, title: 'T' })) }],
      pageParams: [null],
    })
    // `c1` already leads, so its update needs no new order and the list stays fresh.
    cache.setQueryData(listKey, listOf('c1', 'c2'))
    apply('conversation.updated', update)
    expect(isStale(listKey)).toBe(false)
    // Now `c1` is second. Its row takes the new run in place and is not moved within the cache;
    // the list is marked stale so that a fetch brings the new order.
    cache.setQueryData(listKey, listOf('c2', 'c1'))
    apply('conversation.updated', update)
    expect(isStale(listKey)).toBe(true)
    expect(cache.getQueryData(listKey)).toMatchObject({
      pages: [{ conversations: [{ conversationId: 'c2' }, { activeRunId: 'r1' }] }],
    })
  })
})

test('credits change at once and their history is fetched again', () => {
  cache.setQueryData(['credits', 'balance'], { balance: 9, held: 0, lots: [] })
  cache.setQueryData(['credits', 'history'], {})
  // The event carries no `lots`, so the cached ones must survive the merge. The history cannot be
  // worked out from the new balance and is marked stale instead.
  apply('credits.changed', { balance: 7, held: 2 })
  expect(cache.getQueryData(['credits', 'balance'])).toEqual({ balance: 7, held: 2, lots: [] })
  expect(isStale(['credits', 'history'])).toBe(true)
})

test('a changed connection refreshes the signed-in user', () => {
  cache.setQueryData(['auth', 'user', 'token'], {})
  // The event names only a network and a status, yet the user entry must be found and marked stale
  // under its longer key.
  apply('connection.updated', { network: 'youtube', status: 'ACTIVE' })
  expect(isStale(['auth', 'user', 'token'])).toBe(true)
})
