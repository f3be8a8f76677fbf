/*
 * Ties a recorder engine to the life of a component and merges engine, state and device lists into
 * one value. Each engine notification stores a fresh state snapshot, which causes the render that
 * callers see. A new mode, orientation or devices object tears the engine down and builds another.
 */
import { useEffect, useLayoutEffect, useMemo, useRef, useState } from 'react'

import { useMediaDevices } from '../../../features/capture/index.ts'
import type { Orientation } from '../geometry/index.ts'
import {
  createCanvasRecorder,
  type RecorderEngine,
  type RecorderEvents,
} from './canvas-recorder.ts'
import type { Look } from './composer.ts'
import type { RecorderState, RecordMode } from './recorder-state.ts'
import type { CaptureDevices } from './source-controls.ts'

type CanvasRecorderOptions = Look &
  RecorderEvents & { mode: RecordMode; orientation: Orientation; devices?: CaptureDevices }

export type CanvasRecorder = RecorderEngine &
  RecorderState &
  Record<'cameras' | 'mics', readonly MediaDeviceInfo[]>

/** Gives nothing until the owner is on the page: only then may devices open. */
export function useCanvasRecorder(options: CanvasRecorderOptions): CanvasRecorder | undefined {
  const { mode, orientation, devices, layout, swapped, background } = options
  const [current, setCurrent] = useState<{ engine: RecorderEngine; state: RecorderState }>()
  // The engine outlives many renders, so it reads its handlers through this ref and calls the
  // latest ones without being rebuilt.
  const newest = useRef(options)
  useLayoutEffect(() => {
    newest.current = options
  })

  useLayoutEffect(() => {
    const engine = createCanvasRecorder({
      mode,
      orientation,
      devices,
      events: () => newest.current,
    })
    const show = () => setCurrent({ engine, state: engine.getState() })
    const unsubscribe = engine.subscribe(show)
    // Strict mode's rehearsal is over by then, and has opened no picker.
    queueMicrotask(() => {
      show()
      void engine.startStreams()
    })
    return () => {
      unsubscribe()
      engine.cleanup()
    }
  }, [mode, orientation, devices])

  const engine = current?.engine
  // The look is pushed into the running engine instead of being a reason to rebuild it, so a
  // change of layout leaves the streams alone. A new engine gets the current look too.
  useEffect(
    () => engine?.setLook({ layout, swapped, background }),
    [engine, layout, swapped, background],
  )

  const cameras = useMediaDevices('videoinput', current?.state.streamsReady)
  const mics = useMediaDevices('audioinput', current?.state.streamsReady)
  return useMemo(
    () => current && { ...current.engine, ...current.state, cameras, mics },
    [current, cameras, mics],
  )
}
