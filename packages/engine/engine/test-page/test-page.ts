/*
 * Builds a page that opens one local file at a time and plays it. A dropped or chosen file goes
 * through `open`, which closes the player before it, opens the medium and creates a new player.
 * From then on data runs in a circle: the controls call the player, and the player reports each
 * draw to `update`, which writes the state back into the controls. `player` and `state` are shared
 * by all the handlers and are undefined while nothing is open.
 */
import './test-page.css'

import { TICKS_PER_SECOND } from '@kavrix/editor-document'
import type { MediaReference } from '@kavrix/editor-document'

import { createMediaOpener } from '../src/index.ts'
import type { OpenedMedia } from '../src/index.ts'
import { element } from './elements.ts'
import { createMemoryReport } from './memory-report.ts'
import { createPlayer } from './player.ts'
import type { Player, PlayerState } from './player.ts'

const { openMediaAsset } = createMediaOpener({
  loadLottieAsset: () => Promise.reject(new Error('This page does not draw Lottie animations')),
})

const MEMORY_INTERVAL_MS = 250
const HINT = 'Drop a video, a song, a picture or a GIF here'

const kindOf = ({ type }: File): MediaReference['kind'] => {
  // GIF has to be tested first, since "image/gif" also starts with "image/". Any type that is not
  // recognised, an empty one included, is opened as video.
  if (type === 'image/gif') return 'gif'
  if (type.startsWith('image/')) return 'image'
  return type.startsWith('audio/') ? 'audio' : 'video'
}

const openFile = (file: File): Promise<OpenedMedia> => {
  const url = URL.createObjectURL(file)
  // A file that was edited under the same name gets another version through its size or its time
  // of change.
  const version = `${file.name}:${file.size}:${file.lastModified}`
  const reference: MediaReference = {
    id: file.name,
    kind: kindOf(file),
    source: { type: 'url', url },
  }
  return openMediaAsset(reference, { url, size: file.size, version })
}

const timeOf = (ticks: number): string => {
  const seconds = ticks / TICKS_PER_SECOND
  // The seconds are padded to five characters, so 65 seconds read "1:05.00" and not "1:5.00".
  const minutes = Math.floor(seconds / 60)
  return `${minutes}:${(seconds % 60).toFixed(2).padStart(5, '0')}`
}

const createView = (container: HTMLElement) => {
  const canvas = element('canvas')
  const hint = element('p', { className: 'hint' }, HINT)
  const screen = element('div', { className: 'screen' }, canvas, hint)
  const position = element('input', {
    type: 'range',
    min: '0',
    step: 'any',
    value: '0',
    disabled: true,
  })
  position.ariaLabel = 'Position'
  const play = element('button', { type: 'button', disabled: true }, 'Play')
  const frame = element('input', { type: 'number', min: '0', value: '0', disabled: true })
  const time = element('output', {}, timeOf(0))
  const name = element('span', { className: 'name' })
  const file = element('input', { type: 'file' })
  const controls = element(
    'div',
    { className: 'controls' },
    play,
    element('label', { className: 'frame' }, 'Frame', frame),
    time,
    name,
    element('label', { className: 'choose' }, 'Choose file', file),
  )
  const player = element('main', { className: 'player' }, screen, position, controls)
  const memory = createMemoryReport()
  container.replaceChildren(element('div', { className: 'page' }, player, memory.view))
  return { canvas, hint, screen, position, play, frame, time, name, file, memory }
}

/** Opens any file that is dropped on it, and shows how the engine handles it. */
export const openTestPage = (container: HTMLElement): (() => void) => {
  const view = createView(container)
  const { canvas, hint, screen, position, play, frame, time, name, file, memory } = view
  let player: Player | undefined
  let state: PlayerState | undefined

  const say = (text: string, isError = false): void => {
    hint.textContent = text
    hint.classList.toggle('is-error', isError)
  }

  const update = (next: PlayerState): void => {
    state = next
    if (next.error) say(next.error.message, true)
    play.textContent = next.isPlaying ? 'Pause' : 'Play'
    // `player` is set by now: the first state comes from an animation frame, which cannot run
    // before `createPlayer` has returned.
    time.value = `${timeOf(next.ticks)} / ${timeOf(player!.source.durationTicks)}`
    canvas.dataset.frame = next.isExact ? String(next.frame) : ''
    // A number that is being typed must not be overwritten by the next draw.
    if (document.activeElement !== frame) frame.value = String(next.frame)
    position.value = String(next.ticks)
  }

  const reset = (): void => {
    // Closing comes first because it cancels the draw loop, which would otherwise go on writing
    // into the controls that are reset below.
    player?.close()
    player = undefined
    state = undefined
    // Setting the width clears the canvas, so the last picture of the old medium disappears.
    canvas.width = 0
    for (const control of [position, play, frame]) control.disabled = true
    play.textContent = 'Play'
    position.value = frame.value = '0'
    time.value = timeOf(0)
  }

  const enable = ({ source }: Player): void => {
    // Without a duration there is nothing to play or to scrub through. The frame field depends on
    // the number of frames instead, so it is disabled for a single picture and for sound alone,
    // where the count is 0.
    const isStill = source.durationTicks === 0
    for (const control of [position, play]) control.disabled = isStill
    frame.disabled = source.frameCount < 2
    frame.max = String(source.frameCount - 1)
    position.max = String(source.durationTicks)
  }

  const open = async (chosen: File | undefined): Promise<void> => {
    if (!chosen) return
    reset()
    name.textContent = chosen.name
    say('Opening…')
    try {
      const media = await openFile(chosen)
      player = createPlayer(media, canvas, update)
      enable(player)
      // A count of 0 comes from the blank source. For everything else the empty text removes
      // "Opening…".
      say(player.source.frameCount === 0 ? 'Sound only' : '')
    } catch (error) {
      say(error instanceof Error ? error.message : String(error), true)
    }
  }

  play.addEventListener('click', () => {
    if (!player || !state) return
    if (state.isPlaying) {
      player.pause()
      return
    }
    // At the end, Play starts over from the beginning; without the seek the clock would report the
    // end again at once.
    if (state.ticks >= player.source.durationTicks) player.seek(0)
    player.play()
  })
  position.addEventListener('input', () => player?.seek(position.valueAsNumber))
  frame.addEventListener('input', () => {
    const wanted = frame.valueAsNumber
    // Written as a negation to catch NaN too, which an emptied field gives and which a test for
    // `wanted < 0` would let through.
    if (!player || !(wanted >= 0) || wanted >= player.source.frameCount) return
    player.pause()
    // A fraction is cut off, so 12.7 goes to the start of frame 12.
    player.seek(player.source.ticksOfFrame(Math.floor(wanted)))
  })
  file.addEventListener('change', () => void open(file.files?.[0]))
  container.addEventListener('dragover', (event) => {
    // An element accepts a drop only if the default of `dragover` is prevented. On `drop` the same
    // call keeps the browser from opening the file itself.
    event.preventDefault()
    screen.classList.add('is-target')
  })
  container.addEventListener('dragleave', () => screen.classList.remove('is-target'))
  container.addEventListener('drop', (event) => {
    event.preventDefault()
    screen.classList.remove('is-target')
    void open(event.dataTransfer?.files[0])
  })

  memory.update()
  const timer = setInterval(memory.update, MEMORY_INTERVAL_MS)
  // Stops the timer and the player; the elements stay in the container, and removing them is up to
  // the caller.
  return () => {
    clearInterval(timer)
    player?.close()
  }
}
