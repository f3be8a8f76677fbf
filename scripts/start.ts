import { once } from 'node:events'

import { createFolders, ensureDisplay } from '@kavrix/desktop-shell'

import { buildApplication } from './application-build.ts'
import { runApplication } from './run-application.ts'

const PRODUCT_NAME = 'Kavrix'

const say = (text: string): void => console.log(`${PRODUCT_NAME}: ${text}`)

const args = process.argv.slice(2)
const serviceArguments = args.filter((argument) => argument.startsWith('--service-'))
const applicationArguments = args.filter((argument) => !argument.startsWith('--service-'))

await buildApplication(say)
await using screen = await ensureDisplay()
if (screen.isVirtual) {
  say(`there is no display here, so the window opens on the virtual display ${screen.display}`)
  say(`to look at it: DISPLAY=${screen.display} import -window root kavrix.png`)
}

const { application, stopService } = await runApplication({
  userDataFolder: createFolders(PRODUCT_NAME, args)('user-data'),
  display: screen.display,
  applicationArguments,
  serviceArguments,
})
// The application asks before it quits; it gets the same signals and decides.
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) {
  process.on(signal, () => application.kill(signal))
}
const [code] = await once(application, 'exit')
stopService()
process.exitCode = code ?? 0
