import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';

type JpegOptions = {
  /** The part to keep, in pixels of the source. */
  crop?: { originX: number; originY: number; width: number; height: number };
  /** In pixels. Without a height the proportions stay. */
  width: number;
  height?: number;
  /** From 0 to 1. */
  quality: number;
};

/** Saves an image on the device as a new JPEG file of the given size and returns its URI. */
export async function saveAsJpeg(uri: string, options: JpegOptions): Promise<string> {
  const { crop, width, height, quality } = options;
  try {
    const edit = ImageManipulator.manipulate(uri);
    if (crop) edit.crop(crop);
    const image = await edit.resize({ width, height }).renderAsync();
    return (await image.saveAsync({ format: SaveFormat.JPEG, compress: quality })).uri;
  } catch (cause) {
    // The platform's own message is in English and means nothing to a user.
    throw new Error('Не удалось обработать изображение. Возможно, файл повреждён.', { cause });
  }
}

/** Measured by the decoder that `saveAsJpeg` uses, so that a crop computed from it always fits. */
export async function imagePixelSize(uri: string): Promise<{ width: number; height: number }> {
  const { width, height } = await ImageManipulator.manipulate(uri).renderAsync();
  return { width, height };
}
