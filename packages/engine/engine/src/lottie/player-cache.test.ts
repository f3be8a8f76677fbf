/*
 * Checks which players the cache keeps, replaces and forgets. Builds are promises that the test
 * settles itself, so it can act while one is pending. `pass` wraps acquisitions between the begin
 * and end calls, which is what ages entries and clears failures.
 */
import { expect, onTestFinished, test, vi } from 'vitest'

import type { LoadedLottie } from '../opening/index.ts'
import type { LottieIssue } from './document/index.ts'
import {
  acquireLottiePlayer,
  beginLottiePass,
  createLottiePlayerCache,
  disposeLottiePlayers,
  endLottiePass,
  type LottiePlayer,
} from './index.ts'

/**
 * 5 x 5 pixels of 4 bytes are 100 bytes, so a budget of 200 holds two.
 */
const ASSET: LoadedLottie = { kind: 'lottie', data: {}, width: 5, height: 5, durationSeconds: 1 }

/** With room for two players, whose builds end when the test says so. */
const createStage = () => {
  const builds: PromiseWithResolvers<LottiePlayer>[] = []
  const cache = createLottiePlayerCache({
    maxBytes: 200,
    // `push` returns the new length, so subtracting 1 gives the index of the build just added.
    createPlayer: () => builds[builds.push(Promise.withResolvers()) - 1]!.promise,
  })
  onTestFinished(() => disposeLottiePlayers(cache))
  const finish = (build: number, issues: LottieIssue[] = []) => {
    const player = { issues, destroy: vi.fn<() => void>() }
    builds[build]!.resolve(player as unknown as LottiePlayer)
    return player
  }
  const pass = (...keys: string[]) => {
    beginLottiePass(cache)
    const answers = keys.map((key) => acquireLottiePlayer(cache, key, ASSET))
    endLottiePass(cache)
    return answers
  }
  return { cache, builds, finish, pass }
}

test('the longest unused player makes room, and those of the current pass overflow', () => {
  const { cache, pass } = createStage()
  pass('a', 'b')
  pass('a')
  pass('c')
  expect([...cache.entries.keys()]).toEqual(['a', 'c'])
  // Both kept players belong to this pass, so `d` goes over the budget to 300 bytes. Its second
  // demand finds the entry and creates nothing.
  pass('a', 'c', 'd', 'd')
  expect(cache).toMatchObject({ bytes: 300, stats: { created: 4, reclaimed: 1, overflows: 1 } })
})

test('another palette replaces the player, also one that is still being built', async () => {
  const { cache, finish } = createStage()
  const first = acquireLottiePlayer(cache, 'a', ASSET)
  const second = acquireLottiePlayer(cache, 'a', ASSET, [], { 1: '#fff' })
  // The first build ends after its entry was replaced, so its player has to be destroyed on
  // arrival.
  const [late, current] = [finish(0), finish(1)]
  await Promise.all([first.ready, second.ready])
  expect(late.destroy).toHaveBeenCalledOnce()
  expect(acquireLottiePlayer(cache, 'a', ASSET, [], { 1: '#fff' }).raster).toBe(current)
  disposeLottiePlayers(cache)
  expect(current.destroy).toHaveBeenCalledOnce()
  expect(cache.bytes).toBe(0)
})

test('a failure stays while it is demanded and is forgotten afterwards', async () => {
  const { cache, builds, finish, pass } = createStage()
  const waiting = pass('a', 'b')
  builds[0]!.reject('broken')
  finish(1, [
    { code: 'lottie-override-path', path: 'Box', message: 'No editable property at path' },
  ])
  await Promise.all(waiting.map(({ ready }) => ready))
  expect(pass('a', 'b').map(({ error }) => error?.message)).toEqual([
    'broken',
    'Lottie b issues: Box (lottie-override-path): No editable property at path',
  ])
  // Leaving out `a` drops its failure when the pass ends, while `b` is still demanded and keeps
  // its own.
  pass('b')
  expect([...cache.entries.keys()]).toEqual(['b'])
})
