import {
  box,
  disc,
  group,
  halo,
  line,
  oval,
  placed,
  repeated,
  scatter,
  shape,
  swing,
} from '../shapes.ts'

/** Things stand on the point that they are given. */
export function plant(x: number, y: number, scale: number, pot: string, time: number): string {
  const leaf = (index: number): string =>
    group(
      `translate(0 -70) rotate(${(index - 3) * 21 + 1.5 * swing(time, 1, index)}) scale(${1 - Math.abs(index - 3) * 0.09})`,
      shape('M0 0C-6-60-58-150 0-240C58-150 6-60 0 0Z', index % 2 ? '#3f9b6e' : '#27745a'),
    )
  return placed(
    x,
    y,
    scale,
    repeated(7, leaf),
    shape('M-52-84H52L40-10Q38 0 28 0H-28Q-38 0-40-10Z', pot),
  )
}

export const books = (x: number, y: number, colours: string[]): string =>
  repeated(colours.length, (index) => {
    const [left, height] = [x + index * 27, 74 + scatter(x + index) * 36]
    return (
      box([left, y - height, 24, height], colours[index]!, 3) +
      box([left + 5, y - height + 14, 14, 5], '#ffffff88', 2)
    )
  })

export const pendant = (x: number, y: number, colour: string): string =>
  halo(x, y + 10, 150, '#ffe2a0') +
  line(`M${x} 0V${y - 50}`, colour, 4) +
  disc(x, y, 20, '#fff1c4') +
  shape(`M${x - 62} ${y}a62 58 0 0 1 124 0Z`, colour)

export const steam = (time: number): string =>
  repeated(3, (index) => {
    const bend = 12 * swing(time, 2, index * 2)
    return line(`M${index * 22 - 22} 0q${bend} -20 0-40t0-40`, '#ffffff77', 6)
  })

export const mug = (x: number, y: number, colour: string, time: number): string =>
  placed(
    x,
    y,
    1,
    line('M34-56c36 0 36 40 0 40', colour, 10),
    box([-38, -72, 76, 72], colour, 14),
    placed(0, -86, 0.8, steam(time)),
  )

export const cloud = (x: number, y: number, scale: number, colour: string): string =>
  placed(
    x,
    y,
    scale,
    shape(
      'M-90 0a20 20 0 0 1 0-40h18a42 42 0 0 1 80-22a32 32 0 0 1 58 22h24a20 20 0 0 1 0 40Z',
      colour,
    ),
  )

export const stars = (count: number, height: number, time: number): string =>
  repeated(count, (index) =>
    disc(
      scatter(index + 1) * 1600,
      scatter(index + 90) * height,
      2.4 + swing(time, 2, index),
      '#fff6dd',
    ),
  )

export const pine = (x: number, y: number, scale: number, colour: string): string =>
  placed(x, y, scale, shape('M0-170L36-104H18L54-48H30L68 10H-68L-30-48H-54L-18-104H-36Z', colour))

/** Bulbs on a wire that sags between two hooks. */
export function fairyLights(left: number, right: number, y: number, time: number): string {
  const bulb = (index: number): string => {
    const along = (index + 0.5) / 7
    const [x, low] = [left + (right - left) * along, y + 240 * along * (1 - along) + 11]
    return disc(x, low, 21 + 3 * swing(time, 2, index), '#ffe9a833') + disc(x, low, 9, '#ffeeb5')
  }
  return (
    line(`M${left} ${y}Q${(left + right) / 2} ${y + 120} ${right} ${y}`, '#2a1c3488', 3) +
    repeated(7, bulb)
  )
}

export const microphone = (x: number, y: number, side: 1 | -1): string =>
  group(
    `translate(${x} ${y}) scale(${side} 1)`,
    line('M20 50L70 130V250', '#1d1a24', 12),
    oval(70, 250, 56, 11, '#1d1a24'),
    group(
      'rotate(-32)',
      box([-28, -62, 56, 128], '#2c2836', 28),
      box([-28, 4, 56, 9], '#e9b44c'),
      box([-17, -44, 8, 38], '#ffffff33', 4),
    ),
  )
