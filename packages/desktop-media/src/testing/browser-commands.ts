import {
  editedFixture,
  ffmpegFixture,
  pictureFixture,
  soundFixture,
  truncatedFixture,
  videoFixture,
} from './media-fixtures.ts'

/** The fixtures for tests that run in a browser: each gives the address of the file. */

type Served<Make> = Make extends (...args: infer Args) => Promise<string>
  ? (context: unknown, ...args: Args) => Promise<string>
  : never

const served = <Args extends unknown[]>(make: (...args: Args) => Promise<string>) =>
  (async (_context: unknown, ...args: Args) => `/@fs${await make(...args)}`) as Served<typeof make>

export const mediaCommands = {
  ffmpegFixture: served(ffmpegFixture),
  videoFixture: served(videoFixture),
  soundFixture: served(soundFixture),
  pictureFixture: served(pictureFixture),
  truncatedFixture: served((url: string, size: number) =>
    truncatedFixture(url.replace('/@fs', ''), size),
  ),
  editedFixture: served((url: string, ...rest: [Parameters<typeof editedFixture>[1]]) =>
    editedFixture(url.replace('/@fs', ''), ...rest),
  ),
}
