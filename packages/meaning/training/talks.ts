import { readdirSync, readFileSync } from 'node:fs'

/** A wish that several stories answer, by their numbers from 1. */
type SharedWish = { wish: string; stories: number[] }

/** A talk as `stories` tells it: see README.md. */
export type Talk = {
  stories: string[][]
  sharedWishes: SharedWish[]
  /** Greetings and the like, which nobody wants to see. */
  notices: number[]
}

const folder = new URL('./stories/', import.meta.url)

const numbersIn = (text: string): number[] => text.split(', ').map(Number)

function talkIn(lines: string[]): Talk {
  const talk: Talk = { stories: [], sharedWishes: [], notices: [] }
  let story: string[] = []
  for (const line of lines) {
    const told = line.slice(2)
    if (line.startsWith('>')) {
      talk.stories.push(story)
      story = []
    } else if (line.startsWith('* ')) {
      const [wish = '', stories = ''] = told.split(' | ')
      talk.sharedWishes.push({ wish, stories: numbersIn(stories) })
    } else if (line.startsWith('~ ')) talk.notices = numbersIn(told)
    else if (line && !line.startsWith('- ')) story.push(...line.split(/(?<=[.?!]) /))
  }
  return talk
}

export const readTalks = (): Talk[] =>
  readdirSync(folder).flatMap((file) =>
    readFileSync(new URL(file, folder), 'utf8')
      .split(/^== .*$/m)
      .slice(1)
      .map((text) => talkIn(text.trim().split('\n'))),
  )
