import { once } from 'node:events'

import { createFolders, ensureDisplay, handOverToRunningInstance } from '@kavrix/desktop-shell'

import { buildApplication } from './application-build.ts'
import { whenLaunchingCommandEnds } from './launching-commands.ts'
import { runApplication } from './run-application.ts'

const PRODUCT_NAME = 'Kavrix'

const say = (text: string): void => console.log(`${PRODUCT_NAME}: ${text}`)

const args = process.argv.slice(2)
const serviceArguments = args.filter((argument) => argument.startsWith('--service-'))
const applicationArguments = args.filter((argument) => !argument.startsWith('--service-'))
const userDataFolder = createFolders(PRODUCT_NAME, args)('user-data')

const start = async (): Promise<number> => {
  await buildApplication(say)
  await using screen = await ensureDisplay()
  const { display } = screen
  if (screen.isVirtual) {
    say(`there is no display here, so the window opens on the virtual display ${display}`)
    say(`for a picture of it: ffmpeg -f x11grab -i ${display} -frames:v 1 kavrix.png`)
    say(`to work in it: install x11vnc, run "x11vnc -localhost -display ${display}" and connect`)
  }
  const { application, stopService } = await runApplication({
    userDataFolder,
    display,
    applicationArguments,
    serviceArguments,
  })
  // The application asks before it quits; it gets the same signals and decides.
  for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
    process.on(signal, () => application.kill(signal))
  }
  whenLaunchingCommandEnds(() => application.kill('SIGTERM'))
  const [code] = await once(application, 'exit')
  await stopService()
  return code ?? 0
}

// A second service must not work on the data of the first.
if (await handOverToRunningInstance(userDataFolder, process.argv)) {
  say('it runs already; its window comes to the front')
} else {
  process.exitCode = await start()
}
