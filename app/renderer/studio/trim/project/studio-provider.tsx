/*
 * Keeps the project in an undoable reducer and shares it, with its actions, through a context.
 * Each render wraps the plain actions around the newest history and puts an orientation check
 * before those that could turn the canvas. A change that fails the check waits in separate state,
 * outside the history, until it is confirmed as one step or cancelled.
 */
import { createContext, type ReactNode, use, useReducer, useState } from 'react'

import { type CanvasSize, isSameOrientation } from '../../../shell/thumbnails/index.ts'
import { createStudioActions, type StepOptions } from './studio-actions.ts'
import { studioHistoryReducer } from './studio-reducer.ts'
import {
  type ClipInput,
  clipInputOf,
  INITIAL_STUDIO_STATE,
  type StudioState,
} from './studio-state.ts'
import { initialHistoryOf } from './undoable-history.ts'

type AddClipOptions = StepOptions & { skipOrientationCheck?: boolean }

/** A change that would turn the project between portrait and landscape waits to be confirmed. */
function useStudioProject(aspectRatio: CanvasSize | undefined) {
  // The initializer runs on the first render only, so a later change of the initial aspect ratio
  // has no effect.
  const [history, dispatch] = useReducer(studioHistoryReducer, undefined, () =>
    initialHistoryOf<StudioState>({ ...INITIAL_STUDIO_STATE, aspectRatio }),
  )
  const [pending, setPending] = useState<{ clip: ClipInput; size?: CanvasSize }>()
  // These two are taken out because they are offered below under other names.
  const { updateMedia, loadSnapshot, ...actions } = createStudioActions({
    history,
    dispatch,
    createId: () => crypto.randomUUID(),
    now: Date.now,
  })
  const canvas = actions.state.aspectRatio
  // Falsy when there is no canvas yet or a size is missing or zero, so such a change goes through
  // without a question.
  const turnsCanvas = ({ width, height }: Partial<CanvasSize>) =>
    canvas && width && height && !isSameOrientation(width, height, canvas.width, canvas.height)

  return {
    ...actions,
    pendingAspectRatioClip: pending?.clip ?? null,
    pendingAspectRatio: pending?.size ?? null,
    updateMediaItem: updateMedia,
    loadDraft: (state: StudioState) => loadSnapshot(state),
    addClip(clip: ClipInput, insertAt?: number, options?: AddClipOptions): void {
      const isChecked = !options?.skipOrientationCheck && clip.mediaType === 'video'
      // The insert position isn't kept: a yes replaces the whole timeline with this clip.
      if (isChecked && turnsCanvas(clip)) setPending({ clip })
      else actions.addClip(clip, insertAt, options)
    },
    setAspectRatio(size: CanvasSize): void {
      // Without a video on the timeline the new size applies at once.
      const video = actions.state.clips.find(({ mediaType }) => mediaType === 'video')
      if (video && turnsCanvas(size)) setPending({ clip: clipInputOf(video), size })
      else actions.setAspectRatio(size)
    },
    confirmAspectRatioChange(): void {
      // The size tells the two requests apart: with one, the timeline is emptied and takes that
      // size; without one, the waiting clip becomes the only clip.
      if (pending?.size) actions.resetTimelineAndSetAspectRatio(pending.size)
      else if (pending) actions.resetTimelineAndAddClip(pending.clip)
      setPending(undefined)
    },
    cancelAspectRatioChange: () => setPending(undefined),
  }
}

export type Studio = ReturnType<typeof useStudioProject>

/**
 * The null default lets useStudio notice that no provider is above it.
 */
const StudioContext = createContext<Studio | null>(null)

type StudioProviderProps = { initialAspectRatio?: CanvasSize; children: ReactNode }

export function StudioProvider({ initialAspectRatio, children }: StudioProviderProps) {
  return <StudioContext value={useStudioProject(initialAspectRatio)}>{children}</StudioContext>
}

export function useStudio(): Studio {
  const studio = use(StudioContext)
  if (!studio) throw new Error('useStudio must be used within StudioProvider')
  return studio
}
