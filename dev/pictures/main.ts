import { mkdirSync } from 'node:fs';
import { sleep } from '@main/shell/timing';
import sharp from 'sharp';
import { projectPath } from '../../config/layerAliases';
import { withPavu } from '../harness/startPavu';
import { scenes } from './scenes';

const folder = projectPath('docs/pictures');
const display = { width: 1440, height: 900, scaleFactor: 2 };
/** Nothing tells when the last stroke has dried and the orb has flown home. */
const settleMs = 7000;
const cornerRadius = 26;

/** A card or a box is cut out by its rectangle, which leaves some desktop in its corners. */
async function withRoundCorners(picture: Buffer): Promise<sharp.Sharp> {
  const { width, height } = await sharp(picture).metadata();
  const outline = `<svg width="${width}" height="${height}"><rect width="100%" height="100%" rx="${cornerRadius}"/></svg>`;
  return sharp(picture).composite([{ input: Buffer.from(outline), blend: 'dest-in' }]);
}

const askedNames = process.argv.slice(2);
mkdirSync(folder, { recursive: true });

for (const [name, { appearance, width, isStill = false, stage }] of Object.entries(scenes)) {
  if (askedNames.length > 0 && !askedNames.includes(name)) continue;
  const desktop = { displays: [display], appearance, isReducedMotion: isStill, framesPerSecond: 20, isOffline: true };
  await withPavu({ desktop }, async (pavu) => {
    const subject = await stage(pavu);
    await sleep(settleMs);
    const png = await pavu.process.control('picture', 0, (await subject?.boundingBox()) ?? undefined);
    const picture = await withRoundCorners(await sharp(png).resize({ width }).toBuffer());
    const { size } = await picture.webp({ quality: 86 }).toFile(`${folder}/${name}.webp`);
    console.log(`docs/pictures/${name}.webp, ${Math.round(size / 1024)} KB`);
  });
}
