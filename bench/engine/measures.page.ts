/*
 * Runs the chosen measures in the page and posts their results. The plan is fetched from /plan,
 * the lines of a measure go to /report once it has ended, and a request to /finished closes the
 * run. Measures run one at a time and so do not compete, but they share one page, and what one
 * leaves behind is there for the next. That makes their order in the table matter.
 */
import { configureTrace } from '../../packages/engine/engine/src/trace/index.ts'
import { measureCopying } from './copying.page.ts'
import { measureDecoding, measurePlaying, measureSeeking } from './decoding.page.ts'
import { measureLottie, measureShaders } from './effects.page.ts'
import { measureExport, measureExportHeap } from './exporting.page.ts'
import { measureMemory } from './memory.page.ts'
import { measureAudioFile, measureLongFiles, measureMp4 } from './opening.page.ts'
import { measurePasses } from './passes.page.ts'
import type { Plan } from './plan.page.ts'
import {
  measureLargeProject,
  measurePreviewPlaying,
  measurePreviewSeeking,
} from './previewing.page.ts'
import { measureMixing } from './sound.page.ts'
import { measureCaptions, measureTitles } from './text.page.ts'

/** Each gives its lines. */
const MEASURES: Record<string, (plan: Plan) => Promise<string[]>> = {
  mp4: measureMp4,
  long: measureLongFiles,
  mp3: measureAudioFile,
  decode: measureDecoding,
  seek: measureSeeking,
  play: measurePlaying,
  mix: measureMixing,
  // It brings the page's modules along, which the other measures must not depend on.
  waveform: async (plan) => (await import('./waveform.page.ts')).measureWaveform(plan),
  memory: measureMemory,
  // Last: once a compositor has reported a software renderer, decoders read their frames' bytes.
  copy: measureCopying,
  titles: measureTitles,
  captions: measureCaptions,
  shaders: measureShaders,
  lottie: measureLottie,
  passes: measurePasses,
  export: measureExport,
  'export-heap': measureExportHeap,
  'preview-play': measurePreviewPlaying,
  'preview-seek': measurePreviewSeeking,
  'preview-pass': measureLargeProject,
}

const report = (line: string): Promise<Response> => fetch('/report', { method: 'POST', body: line })

// As the application runs it.
configureTrace({ mode: 'prod' })
const plan = (await (await fetch('/plan')).json()) as Plan
// Entries come in the order in which they are written above.
for (const [name, measure] of Object.entries(MEASURES)) {
  // An empty choice means every measure.
  if (plan.chosen.length > 0 && !plan.chosen.includes(name)) continue
  try {
    for (const line of await measure(plan)) await report(line)
  } catch (error) {
    // A failure is reported under the measure's name, and the remaining ones still run.
    await report(`${name}: ${error instanceof Error ? error.stack : String(error)}`)
  }
}
await fetch('/finished')
