/*
 * Carries the recorder, the user's choices and the owner's handlers to the components below the
 * provider, so that none need passing as props. Setters accept a value or an updater function, as
 * React state setters do.
 */
import { createContext, type Dispatch, type SetStateAction, useContext } from 'react'

import type { Orientation, RecorderLayout } from '../geometry/index.ts'
import type { CanvasRecorder, RecorderBackground, RecordMode } from '../recorder/index.ts'
import type { RecordingHandlers } from './recording-files.ts'
import type { RewindClip, TrimModalProps } from './use-rewind.ts'

type Setter<Value> = Dispatch<SetStateAction<Value>>

type RecordingContextValue = RecordingHandlers & {
  rec: CanvasRecorder
  mode: RecordMode
  orientation: Orientation
  selectedLayout: RecorderLayout
  setSelectedLayout: Setter<RecorderLayout>
  swapped: boolean
  setSwapped: Setter<boolean>
  background: RecorderBackground
  setBackground: Setter<RecorderBackground>
  prompterOpen: boolean
  setPrompterOpen: Setter<boolean>
  showDiscardConfirm: boolean
  setShowDiscardConfirm: Setter<boolean>
  rewindClip: RewindClip | undefined
  handleRewindClick: () => void
  handleRewindSave: TrimModalProps['onSave']
  handleRewindClose: () => void
}

/**
 * The default is undefined so that a missing provider can be told from a real value.
 */
export const RecordingContext = createContext<RecordingContextValue | undefined>(undefined)

/**
 * Throws outside a provider, which spares callers a check for undefined.
 */
export function useRecordingContext(): RecordingContextValue {
  const context = useContext(RecordingContext)
  if (!context) throw new Error('useRecordingContext must be used within a RecordingProvider')
  return context
}
