import { imagePixelSize, saveAsJpeg } from '@/platform/imageFiles';
import {
  BAND_EXPORT_HEIGHT,
  BAND_EXPORT_WIDTH,
  computeCenterCoverCrop,
} from './proposalBandGeometry';

const getImageSize = (uri: string) =>
  imagePixelSize(uri).catch((cause: unknown) => {
    throw new Error('Не удалось прочитать размер изображения', { cause });
  });

/** Crops an image to the band around its centre and scales it to the one size that is uploaded. */
export async function prepareBandBackgroundForUpload(uri: string) {
  const { width, height } = await getImageSize(uri);
  const band = await saveAsJpeg(uri, {
    crop: computeCenterCoverCrop(width, height),
    width: BAND_EXPORT_WIDTH,
    height: BAND_EXPORT_HEIGHT,
    quality: 0.92,
  });
  return { uri: band, fileName: 'kolontitul-band.jpg', mimeType: 'image/jpeg' };
}
