/*
 * Shows a list of sounds and plays at most one of them through a single audio element. The chosen
 * id is the shared state: a click on a tile changes it, the element is then mounted for that
 * sound, and the effect starts it. Time updates flow back as percent to the playing tile alone.
 */
import { useEffect, useRef, useState } from 'react'

import { type AudioActions, type AudioEntry, AudioTile } from './audio-tile.tsx'

/** Sounds that can be heard before they are used, one at a time. */
export function AudioPreviewList<Entry extends AudioEntry>({
  audios,
  ...actions
}: AudioActions<Entry> & { audios: readonly Entry[] }) {
  const player = useRef<HTMLAudioElement>(null)
  const [chosenId, setChosenId] = useState<string>()
  const [progress, setProgress] = useState(0)
  // A sound that leaves the list stops with it, since its button is gone.
  const playing = audios.find(({ id }) => id === chosenId)
  // Left in place, the id would mark the sound as playing again if it came back, with no effect
  // run to start it.
  if (chosenId !== undefined && !playing) setChosenId(undefined)

  useEffect(() => {
    const element = player.current
    if (!element || chosenId === undefined) return undefined
    // Pausing before playback has begun rejects the pending promise. The flag keeps that late
    // failure from clearing a newer choice.
    let isCurrent = true
    element.play().catch((error: unknown) => {
      if (!isCurrent) return
      console.error('Error starting audio', error)
      setChosenId(undefined)
    })
    return () => {
      isCurrent = false
      element.pause()
    }
  }, [chosenId])

  function toggle(entry: Entry): void {
    // Otherwise the next tile would briefly show the progress of the last one.
    setProgress(0)
    setChosenId(entry === playing ? undefined : entry.id)
  }

  return (
    <div className="flex flex-col gap-1">
      {playing && (
        <audio
          key={playing.id}
          ref={player}
          hidden
          preload="metadata"
          src={playing.url}
          onTimeUpdate={({ currentTarget: { currentTime, duration } }) =>
            setProgress(duration > 0 ? (currentTime / duration) * 100 : 0)
          }
          onEnded={() => setChosenId(undefined)}
        />
      )}
      {audios.map((entry) => (
        <AudioTile
          key={entry.id}
          entry={entry}
          progress={entry === playing ? progress : undefined}
          onToggle={() => toggle(entry)}
          {...actions}
        />
      ))}
    </div>
  )
}
