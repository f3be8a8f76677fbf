import { readFile } from 'node:fs/promises'
import { hostname } from 'node:os'

/** Stays when the computer gets another name, wherever the system knows more of it than that name. */
export const readMachineIdentity = async (): Promise<string> =>
  (await readFile('/etc/machine-id', 'utf8').catch(() => '')).trim() || hostname()
