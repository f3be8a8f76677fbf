import { parseArgs } from 'node:util'

import { startLocalService } from './index.ts'

const { values } = parseArgs({
  options: {
    data: { type: 'string' },
    'service-port': { type: 'string', default: '0' },
    'service-control': { type: 'boolean', default: false },
    speed: { type: 'string', default: '1' },
  },
})

if (!values.data) {
  console.error('The local service needs a folder for its data: --data=FOLDER')
  process.exit(2)
}

const { stop, ...facts } = await startLocalService({
  dataFolder: values.data,
  port: Number(values['service-port']),
  plainPort: 0,
  speed: Number(values.speed),
  hasControl: values['service-control'],
})
process.stdout.write(`${JSON.stringify(facts)}\n`)

const end = async (): Promise<never> => {
  await stop()
  process.exit(0)
}
// The program that started this one holds its standard input open for as long as it lives.
process.stdin.resume().once('end', end).once('error', end)
process.once('SIGTERM', end)
process.once('SIGINT', end)
