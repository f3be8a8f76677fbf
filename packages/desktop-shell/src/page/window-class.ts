import { START_PATH } from './local-server.ts'
import { pageHostOf } from './page-addresses.ts'

/** Under Wayland, the browser names its window after the first address, whatever it is told. */
export const windowClassOf = (host: string): string =>
  `chrome-${pageHostOf(host)}_${START_PATH.replaceAll('/', '_')}-Default`
