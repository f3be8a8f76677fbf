import { execFile } from 'node:child_process'
import { writeFile } from 'node:fs/promises'
import { promisify } from 'node:util'

import type { Page } from 'playwright-core'

const run = promisify(execFile)

/** Waits for the page's newest recording to end. */
export async function saveRecording(page: Page, file: string): Promise<void> {
  const bytes = await page.evaluate<string>(
    'recorded.then(async (blob) => (await blob.bytes()).toBase64())',
  )
  await writeFile(file, Buffer.from(bytes, 'base64'))
}

export async function pictureOf(file: string) {
  const entries = ['-show_entries', 'packet=codec_type,pts_time:stream=width,height']
  const asked = ['-v', 'error', ...entries, '-of', 'json', file]
  const { stdout } = await run('ffprobe', asked, { maxBuffer: Infinity })
  const { packets, streams } = JSON.parse(stdout) as {
    packets: { codec_type: string; pts_time: string }[]
    streams: { width?: number; height: number }[]
  }
  const frames = packets.filter(({ codec_type }) => codec_type === 'video').length
  const { width, height } = streams.find((stream) => stream.width)!
  return { width: width!, height, framesPerSecond: frames / Number(packets.at(-1)!.pts_time) }
}

/** For each flash, when it began and how many milliseconds later the nearest beep did. */
export async function beepOffsetsOf(file: string) {
  const filters = ['-vf', 'blackdetect=d=0.2', '-af', 'silencedetect=d=0.2']
  const { stderr } = await run('ffmpeg', ['-i', file, ...filters, '-f', 'null', '-'])
  // The last of each is the end of the file.
  const timesOf = (mark: RegExp) => [...stderr.matchAll(mark)].map(([, at]) => +at!).slice(0, -1)
  const beeps = timesOf(/silence_end: ([\d.]+)/g)
  return timesOf(/black_end:([\d.]+)/g).flatMap((at) => {
    const beep = beeps.find((time) => Math.abs(time - at) < 1)
    return beep === undefined ? [] : { at, offsetMs: (beep - at) * 1000 }
  })
}
