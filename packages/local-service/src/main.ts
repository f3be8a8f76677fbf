import { parseArgs } from 'node:util'

import { startLocalService } from './index.ts'

const fail = (what: string) => (error: Error) => {
  console.error(`The local service could not ${what}: ${error.message}`)
  process.exit(1)
}

const start = async () => {
  const { values } = parseArgs({
    options: {
      data: { type: 'string' },
      'user-data': { type: 'string' },
      'service-port': { type: 'string', default: '0' },
      'plain-port': { type: 'string', default: '0' },
      'service-control': { type: 'boolean', default: false },
      speed: { type: 'string', default: '1' },
    },
  })
  if (!values.data) throw new Error('it needs a folder for its data, --data=FOLDER')
  return startLocalService({
    dataFolder: values.data,
    userDataFolder: values['user-data'],
    port: Number(values['service-port']),
    plainPort: Number(values['plain-port']),
    speed: Number(values.speed),
    hasControl: values['service-control'],
  })
}

const { stop, ...facts } = await start().catch(fail('start'))
process.stdout.write(`${JSON.stringify(facts)}\n`)

const end = async (): Promise<never> => {
  await stop().catch(fail('save'))
  process.exit(0)
}
// The program that started this one holds its standard input open for as long as it lives.
process.stdin.resume().once('end', end).once('error', end)
process.once('SIGTERM', end)
process.once('SIGINT', end)
