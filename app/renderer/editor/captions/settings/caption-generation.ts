import { useSyncExternalStore } from 'react'

export type CaptionGenerationState = {
  /** The clips whose captions are being made. */
  generating: ReadonlySet<string>
  applyToAll: boolean
}

let state: CaptionGenerationState = { generating: new Set(), applyToAll: true }
const listeners = new Set<() => void>()

function change(fields: Partial<CaptionGenerationState>): void {
  state = { ...state, ...fields }
  for (const listener of listeners) listener()
}

/** Lives as long as the page, so the choice of "apply to all" carries over to the next project. */
export const captionGenerationStore = {
  get: (): CaptionGenerationState => state,
  subscribe(listener: () => void): () => void {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  },
  setGenerating(clipIds: readonly string[], isOn: boolean): void {
    const ids = new Set(clipIds)
    change({ generating: isOn ? state.generating.union(ids) : state.generating.difference(ids) })
  },
  setApplyToAll: (applyToAll: boolean): void => change({ applyToAll }),
}

export function useCaptionGeneration(): CaptionGenerationState {
  return useSyncExternalStore(captionGenerationStore.subscribe, captionGenerationStore.get)
}
