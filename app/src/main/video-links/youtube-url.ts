/*
 * Takes text for a YouTube link only when it reads as a web address whose hostname is exactly one
 * of those listed.
 */
import { webAddressOf } from './link-address.ts'

const YOUTUBE_HOSTS = [
  'youtube.com',
  'www.youtube.com',
  'm.youtube.com',
  'music.youtube.com',
  'youtu.be',
  'www.youtube-nocookie.com',
]

export const isYoutubeUrl = (text: string): boolean => {
  const address = webAddressOf(text)
  return address !== undefined && YOUTUBE_HOSTS.includes(address.hostname)
}
