import { createLive, useLive } from '../../../foundation/live-value/index.ts'

export type CaptionGenerationState = {
  /** The clips whose captions are being made. */
  generating: ReadonlySet<string>
  applyToAll: boolean
}

const { get, set, subscribe } = createLive<CaptionGenerationState>({
  generating: new Set(),
  applyToAll: true,
})

/** Lives as long as the page, so the choice of "apply to all" carries over to the next project. */
export const captionGenerationStore = {
  get,
  subscribe,
  setGenerating(clipIds: readonly string[], isOn: boolean): void {
    const { generating, applyToAll } = get()
    const ids = new Set(clipIds)
    set({ generating: isOn ? generating.union(ids) : generating.difference(ids), applyToAll })
  },
  setApplyToAll: (applyToAll: boolean): void => set({ ...get(), applyToAll }),
}

export const useCaptionGeneration = (): CaptionGenerationState => useLive(captionGenerationStore)
