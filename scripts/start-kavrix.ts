import { once } from 'node:events'

import {
  createFolders,
  type Display,
  ensureDisplay,
  handOverToRunningInstance,
} from '@kavrix/desktop-shell'

import { deepLinkIn } from '../app/src/main/deep-link.ts'
import { buildApplication } from './application-build.ts'
import { whenLaunchingCommandEnds } from './launching-command.ts'
import { startApplication, startService } from './run-application.ts'

const PRODUCT_NAME = 'Kavrix'

const say = (text: string): void => console.log(`${PRODUCT_NAME}: ${text}`)

const sayWhereToLook = ({ environment: { DISPLAY: display, XAUTHORITY: key } }: Display): void => {
  say(`there is no display here, so the window opens on the virtual display ${display}`)
  say(
    `for a picture of it: XAUTHORITY=${key} ffmpeg -f x11grab -i ${display} -frames:v 1 kavrix.png`,
  )
  say(`to work in it: install x11vnc, run "x11vnc -localhost -auth ${key} -display ${display}"`)
}

/** Builds what has changed and runs the application until it ends; gives its exit status. */
export const startKavrix = async (argv: readonly string[]): Promise<number> => {
  const args = argv.slice(2)
  const isForService = (argument: string): boolean => argument.startsWith('--service-')
  const userDataFolder = createFolders(PRODUCT_NAME, args)('user-data')
  // A second service must not work on the data of the first.
  if (await handOverToRunningInstance(userDataFolder, argv)) {
    say('it runs already; its window comes to the front')
    return 0
  }

  // Everything that runs by then ends with this process.
  let quit = (): void => process.exit(1)
  // A link comes from a browser, whose own start may have been an npm command long ago.
  if (!deepLinkIn(args)) whenLaunchingCommandEnds(() => quit())
  const [service, display] = await Promise.all([
    startService(userDataFolder, args.filter(isForService)),
    buildApplication(say).then(ensureDisplay),
  ])
  await using screen = display
  if (screen.isVirtual) sayWhereToLook(screen)
  const application = startApplication(service.facts, {
    display: screen,
    arguments: args.filter((argument) => !isForService(argument)),
  })
  // The application asks before it quits; it gets the same signals and decides.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    process.on(signal, () => application.kill(signal))
  }
  quit = () => void application.kill('SIGTERM')
  const [code] = await once(application, 'exit')
  await service.stop()
  return code ?? 1
}
