/*
 * Gets Lottie players from the cache of the store and makes picture sources that render a frame
 * only when their pixels are asked for. A failed render is remembered for its player, so that the
 * next request for that frame gets the error instead of a source.
 */
import { acquireLottiePlayer, type LottieFrame, type LottiePlayer } from '../../lottie/index.ts'
import type { LottieDemand } from '../plans/index.ts'
import type { CopySize } from './copy-sizes.ts'
import type { SourceStore } from './source-store.ts'
import { decodeIssue, type PictureSource, type SourceIssue } from './visual-source.ts'

/** That a frame cannot be drawn shows only in its upload; later requests are told in advance. */
const lastFailures = new WeakMap<LottiePlayer, { frame: LottieFrame; error: Error }>()

/**
 * A missing palette counts as an empty one, so both find the same player.
 */
export const lottieEntryKey = ({ asset, overrides, palette = {} }: LottieDemand): string =>
  JSON.stringify([asset.assetId, overrides, palette])

/** `ready` settles when the player is built or has failed. */
export function acquireLottie(
  { lottie }: SourceStore,
  demand: LottieDemand,
): { player?: LottiePlayer; error?: SourceIssue; ready: Promise<void> } {
  const { asset, overrides, palette } = demand
  const entry = acquireLottiePlayer(lottie, lottieEntryKey(demand), asset, overrides, palette)
  const { raster: player, ready } = entry
  const failure = player && lastFailures.get(player)
  // An error of the entry itself comes first. A failed render blocks only its own frame, and one
  // failure is kept per player: the next replaces it.
  const error = entry.error ?? (failure?.frame === demand.frame ? failure.error : undefined)
  return error ? { error: decodeIssue(error.message, error), ready } : { player, ready }
}

export function lottiePicture(
  { asset, overrides, palette = {}, frame }: LottieDemand,
  player: LottiePlayer,
  { width, height, step }: CopySize,
): PictureSource {
  // Frame and size are part of the key because one player serves many pictures.
  const key = JSON.stringify(['lottie', asset.assetId, overrides, palette, frame, width, height])
  const pixels = (): OffscreenCanvas => {
    try {
      return player.render(frame, { width, height })
    } catch (error) {
      // Noted and thrown again: the caller that wanted the pixels still sees the failure at once.
      if (error instanceof Error) lastFailures.set(player, { frame, error })
      throw error
    }
  }
  return { kind: 'picture', key, width, height, step, premultiply: true, pixels }
}
