import type { HeardVideo } from '../../../media/heard-video.ts'
import { timedWordsOf } from '../../../media/speech.ts'
import type { Brief, JoinedClip } from '../../brief.ts'
import type { Moment } from '../../clips/moment.ts'
import { filmFor } from '../../film/run-film.ts'
import { momentsFor } from '../moments.ts'

/** A film in which somebody tells these stories, and what comes of all of them put together */
export function toldStories(stories: string[][], storyMs: number) {
  const words = stories.flatMap((story, at) => timedWordsOf(story.join(' '), at * storyMs + 500))
  const source = { mediaId: 'talk', fileName: 'Talk.mp4', durationMs: stories.length * storyMs }
  const talk = { source, hearing: { kind: 'heard', words } } as HeardVideo
  const joins = stories.map(([title = ''], at): JoinedClip => {
    const said = words.filter(({ start }) => Math.floor(start / storyMs) === at)
    return { title, parts: [{ mediaId: 'talk', startMs: said[0]!.start, endMs: said.at(-1)!.end }] }
  })
  const joined = (lasting: string, compilation?: 'teaser'): Moment => {
    const clips = [{ becomes: 'joined', joins, lasting, compilation }]
    const plan = { goal: 'CLIPS', request: '1 clip', outputs: 1, media: ['talk'], clips }
    const brief = { ...plan, format: { aspect: '9:16' } } as unknown as Brief
    return momentsFor(brief, filmFor(brief, [talk]))[0]!
  }
  return { words, joined }
}
