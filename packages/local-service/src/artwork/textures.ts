import { disc, group, line, repeated, scatter, shape, tint } from '../drawing/shapes.ts'
import { glow, mist, sky, swell } from './scenery.ts'

// Only the middle of the stage shows in an upright picture, so that is where these happen.

const sunriseHaze = (): string =>
  sky('#b98ad0', '#ff9f8f', '#ffd9a3') +
  glow(800, 640, 460, '#fff3c9') +
  repeated(4, (band) => swell(band * 2, 660 + band * 62, 16, tint('#f0707a', 0.16), 3)) +
  mist(520, 300, '#ffe9d2')

const peachSwirl = (): string =>
  sky('#ffc9a8', '#ff9c94') +
  repeated(9, (arm) =>
    group(
      `translate(800 450) rotate(${arm * 40})`,
      shape(
        'M0 0C120-160 420-120 620 380C460-10 160-90 0 0Z',
        tint(arm % 3 ? '#fff1e2' : '#f9687f', 0.4),
      ),
    ),
  ) +
  glow(800, 450, 240, '#ffe4cf')

const RAINBOW = ['#ff5d73', '#ff9f4a', '#ffe066', '#5fe0a0', '#45b8f5', '#6a6af0', '#b05ce6']

const spectrum = (): string =>
  sky(...RAINBOW) + repeated(6, (band) => swell(band, 110 + band * 150, 46, '#ffffff12', 2.4))

function electric(): string {
  const bolt = (seed: number): string => {
    const bends = repeated(25, (step) => {
      const x = 520 + seed * 130 + step * (2 - seed) * 6 + 64 * scatter(seed * 31 + step)
      return `${step ? 'L' : 'M'}${x} ${step * 38}`
    })
    const colour = seed % 2 ? '#a66bff' : '#2fd8ff'
    return (
      repeated(5, (layer) => line(bends, tint(colour, 0.1), 6 + layer * 9)) +
      line(bends, '#eafcff', 2)
    )
  }
  return (
    sky('#0b0830', '#1d0f5c') +
    glow(620, 200, 460, '#4423c4') +
    glow(1000, 760, 420, '#0a5fc4') +
    repeated(5, bolt)
  )
}

const puffs = (colours: string[]): string =>
  repeated(46, (puff) =>
    glow(
      300 + scatter(puff + 1) * 1000,
      scatter(puff + 60) * 900,
      130 + 130 * scatter(puff + 7),
      colours[puff % colours.length]!,
    ),
  )

const cottonCandy = (): string =>
  sky('#ffc2e0', '#bfe0ff') + puffs(['#ffb0d8', '#ffffff', '#b5dcff', '#ffd6ec'])

function ice(): string {
  const corner = (column: number, row: number): string =>
    `${column * 130 - 110 + 100 * scatter(column * 17 + row + 1)} ${row * 130 - 110 + 100 * scatter(column + row * 23 + 5)}`
  const facets = repeated(14 * 8, (cell) => {
    const [column, row] = [cell % 14, Math.floor(cell / 14)]
    return repeated(2, (half) => {
      const path = `M${corner(column, row)}L${corner(column + half, row + 1 - half)}L${corner(column + 1, row + 1)}Z`
      return (
        shape(path, tint('#ffffff', 0.5 * scatter(cell * 2 + half))) + line(path, '#ffffff55', 1)
      )
    })
  })
  return sky('#cfeaff', '#7db8ee') + facets
}

const lavenderMist = (): string =>
  sky('#e9defc', '#c2a8f0') +
  repeated(
    5,
    (hill) =>
      swell(hill * 2.1, 330 + hill * 125, 40, tint('#7f5fd0', 0.22), 2.2) +
      mist(330 + hill * 125, 190, '#f1e9ff'),
  )

const paperCurves = (): string =>
  sky('#fbf8f1', '#fbf8f1') +
  ['#f6f0e4', '#efe7d7', '#e7dcc8', '#f3ecdf', '#ddd0b8', '#ece3d2']
    .map(
      (colour, sheet) =>
        repeated(8, (step) =>
          swell(sheet * 0.7, 130 + sheet * 140 - step * 2.5, 60, '#4a3a2006', 1.9),
        ) + swell(sheet * 0.7, 130 + sheet * 140, 60, colour, 1.9),
    )
    .join('')

/** What an empty frame shows. Its middle must survive every shape that is cut from it. */
const placeholder = (): string =>
  sky('#bfe0fb', '#eef7ff') +
  disc(900, 340, 56, '#ffffff') +
  swell(2.2, 560, 56, '#b4d9a0', 2) +
  swell(5, 670, 44, '#86bd7c', 1.6)

export const TEXTURES = {
  sunriseHaze,
  peachSwirl,
  spectrum,
  electric,
  cottonCandy,
  ice,
  lavenderMist,
  paperCurves,
  placeholder,
}
