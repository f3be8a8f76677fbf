/** How well a clip was recorded and told, as far as that was measured. */

import type { FaceDetections, QualityAnalysis } from '@kavrix/service-records'

import { wordsWithin } from '../choosing/index.ts'
import type { Light } from '../faces/light.ts'
import type { MediaTools } from '../media/media-tools.ts'
import type { SpokenWord } from '../media/speech.ts'
import { framingGradeOf, lightGradeOf, soundGradeOf } from './recording.ts'
import { measureSound } from './sound-levels.ts'
import { tellingOf } from './telling.ts'

type Clip = {
  /** Absent for a drawn video, whose sound nobody recorded. */
  file?: string
  cut: { startMs: number; endMs: number }
  words: SpokenWord[]
  found: FaceDetections
  light?: Light
}

const facesIn = ({ found, cut }: Clip): FaceDetections => ({
  ...found,
  tracks: found.tracks.flatMap(({ id, samples }) => {
    const inside = samples.filter(
      ([time]) => time * 1_000 >= cut.startMs && time * 1_000 < cut.endMs,
    )
    return inside.length > 0 ? [{ id, samples: inside }] : []
  }),
})

/** Leaves out every check that nothing was measured for. */
export async function judgeClip(
  clip: Clip,
  tools: MediaTools,
): Promise<QualityAnalysis | undefined> {
  const { file, cut, light } = clip
  const words = wordsWithin(clip.words, cut)
  const sound = file && words.length > 0 ? await measureSound(file, cut, words, tools) : undefined
  const recording = {
    framing: framingGradeOf(facesIn(clip)),
    light: light && lightGradeOf(light),
    sound: sound && soundGradeOf(sound),
  }
  const isRecordingJudged = Object.values(recording).some((grade) => grade !== undefined)
  const telling = tellingOf(words, cut.startMs)
  if (!isRecordingJudged && !telling.hook) return undefined
  return { ...telling, ...(isRecordingJudged && { recording }) }
}
