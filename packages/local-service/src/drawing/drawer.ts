import { drawArtwork } from '../artwork/artwork.ts'
import type { MediaTools } from '../media/media-tools.ts'
import { playTune } from '../music/tune.ts'
import type { Drawer, LightOverlay, Look, Scene, Sound } from '../storage/scene.ts'
import { drawFootageOnce } from './footage-cache.ts'
import { CHORD } from './voices.ts'

const FRAME_RATE = 25
/** The background is drawn small and enlarged: it is soft anyway, and this is far quicker. */
const BACKGROUND = { width: 160, height: 160 }

export const createDrawer =
  (tools: MediaTools): Drawer =>
  (drawing, file) => {
    if ('script' in drawing) return drawFootageOnce(drawing, file, tools)
    if ('motif' in drawing) return drawArtwork(drawing, file, tools)
    if ('melody' in drawing) return playTune(drawing, file, tools)
    return tools.convert([...argumentsOf(drawing), file])
  }

function argumentsOf(drawing: Scene | Sound | Look | LightOverlay): string[] {
  if ('light' in drawing) return lightOverlayOf(drawing)
  if ('formula' in drawing) return soundOf(drawing)
  return 'look' in drawing ? lookUpTableOf(drawing) : pictureOf(drawing)
}

function soundOf({ formula, seconds }: Sound): string[] {
  const source = ['-f', 'lavfi', '-i', `aevalsrc='${formula}':d=${seconds}`]
  return [...source, '-c:a', 'aac', '-b:a', '96k', '-f', 'mp4']
}

function lightOverlayOf({ light, tint: [red, green, blue], seconds }: LightOverlay): string[] {
  const channel = (share: number): string => `'255*min(1,${share}*(${light}))'`
  const colours = `geq=r=${channel(red)}:g=${channel(green)}:b=${channel(blue)}`
  const source = `color=s=64x64:r=${FRAME_RATE}:d=${seconds},format=gbrp,${colours}`
  // Several threads of this encoder wait for each other at work: on a busy computer that takes a
  // hundred times as long, and the page gives up first.
  const video = '-c:v libvpx -threads 1 -deadline realtime -b:v 1M -g 25'.split(' ')
  const enlarged = 'scale=384:384:flags=bicubic,format=yuv420p'
  return ['-f', 'lavfi', '-i', `${source},${enlarged}`, ...video, '-f', 'webm']
}

/** 8 by 8 tiles, one for each level of blue, with red to the right and green downwards. */
function lookUpTableOf({ look }: Look): string[] {
  const level = (of: string): string => `'(${of})*255/63'`
  const blue = level('floor(Y/64)*8+floor(X/64)')
  const identity = `geq=r=${level('mod(X,64)')}:g=${level('mod(Y,64)')}:b=${blue}`
  const source = `color=s=512x512,format=gbrp,${identity},${look},format=rgb24`
  return [
    '-f',
    'lavfi',
    '-i',
    source,
    '-frames:v',
    '1',
    '-c:v',
    'png',
    '-f',
    'image2',
    '-update',
    '1',
  ]
}

function pictureOf(scene: Scene): string[] {
  const start = String(scene.atSeconds ?? 0)
  const picture = ['-ss', start, '-f', 'lavfi', '-i', backgroundOf(scene)]
  const filters = ['-vf', filtersOf(scene)]
  if (!scene.seconds) {
    const still = ['-frames:v', '1', '-c:v', 'mjpeg', '-q:v', '4', '-f', 'image2', '-update', '1']
    return [...picture, ...filters, ...still]
  }
  const length = ['-t', String(scene.seconds)]
  const sound = ['-f', 'lavfi', '-i', `aevalsrc='${CHORD}'`, '-c:a', 'aac', '-b:a', '64k']
  const video = ['-c:v', 'libx264', '-preset', 'ultrafast', '-crf', '28', '-pix_fmt', 'yuv420p']
  return [
    ...picture,
    ...sound,
    ...filters,
    ...video,
    ...length,
    '-movflags',
    '+faststart',
    '-f',
    'mp4',
  ]
}

function backgroundOf({ colors, title }: Scene): string {
  const { width, height } = BACKGROUND
  const stops = colors.map((color, index) => `c${index}=${color.replace('#', '0x')}`)
  const line = ['x0=10', `y0=${height - 10}`, `x1=${width - 10}`, 'y1=10']
  const motion = ['speed=0.012', `r=${FRAME_RATE}`, `seed=${title.length}`, 'd=3600']
  const size = `s=${width}x${height}`
  return `gradients=${[size, ...stops, `n=${colors.length}`, ...line, ...motion].join(':')}`
}

function filtersOf({ title, width, height, atSeconds = 0 }: Scene): string {
  const plainTitle = title.replace(/[^\p{L}\p{N} .!?-]/gu, '')
  const text = (content: string, size: string, y: string): string =>
    `drawtext=text='${content}':fontsize=${size}:fontcolor=white:x=w/16:y=${y}:shadowcolor=black@0.3:shadowx=2:shadowy=2`
  const background = [`scale=${width}:${height}:flags=bicubic`, 'setsar=1']
  if (plainTitle === '') return background.join(',')
  return [
    ...background,
    text(plainTitle, `min(h/11\\,w*1.5/${plainTitle.length})`, 'h-h/4'),
    text(`%{pts\\:gmtime\\:${Math.floor(atSeconds)}\\:%M\\\\\\:%S}`, 'min(h\\,w)/22', 'h-h/8'),
  ].join(',')
}
