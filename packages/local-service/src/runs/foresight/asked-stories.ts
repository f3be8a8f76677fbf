import type { Part } from '../../choosing/index.ts'
import type { Meanings } from '../../meaning/likely-passages.ts'
import type { HeardVideo } from '../../media/heard-video.ts'
import { topicsSought } from '../../requests/index.ts'
import { askedIn } from '../asked/asked-in.ts'
import type { Brief } from '../brief.ts'
import { storiesAbout } from '../film/likeness.ts'
import { sharesFor } from '../film/told-topics.ts'

/** The stories of these films that are as much what a plan was asked for as any of them; none where that may be anything */
export async function storiesAskedFor(
  brief: Brief,
  videos: HeardVideo[],
  meanings: Meanings,
): Promise<Part[]> {
  const topics = sharesFor(brief, askedIn(videos, brief)).flatMap(topicsSought)
  if (topics.length === 0) return []
  const found = await meanings.passagesAbout(topics, videos)
  return found.flatMap((passages) =>
    passages.slice(0, storiesAbout(passages)).map(({ around }) => around),
  )
}
