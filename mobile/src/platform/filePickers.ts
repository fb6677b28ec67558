import * as DocumentPicker from 'expo-document-picker';
import * as ImagePicker from 'expo-image-picker';

/** A file that the user has chosen. `uri` is readable by the app: a copy, where it must be one. */
export type PickedAsset = {
  uri: string;
  name?: string | null;
  mimeType?: string | null;
  size?: number | null;
};

type DocumentOptions = { types?: readonly string[]; multiple?: boolean };

/** An empty list when the user cancels. */
export async function pickDocuments({
  types = ['*/*'],
  multiple = false,
}: DocumentOptions = {}): Promise<PickedAsset[]> {
  const { assets } = await DocumentPicker.getDocumentAsync({
    type: [...types],
    multiple,
    copyToCacheDirectory: true,
  });
  return assets ?? [];
}

export const requestPhotoAccess = async (): Promise<boolean> =>
  (await ImagePicker.requestMediaLibraryPermissionsAsync()).granted;

type PhotoOptions = {
  /** From 0 to 1. */
  quality?: number;
  /** How many may be chosen at once. */
  limit?: number;
  /** Opens the system's crop editor, held to this width and height where it can be. */
  crop?: [width: number, height: number];
};

/** Images from the device's library; an empty list when the user cancels. */
export async function pickPhotos({
  quality = 1,
  limit = 1,
  crop,
}: PhotoOptions = {}): Promise<PickedAsset[]> {
  const { assets } = await ImagePicker.launchImageLibraryAsync({
    mediaTypes: ['images'],
    quality,
    allowsMultipleSelection: limit > 1,
    selectionLimit: limit,
    allowsEditing: crop !== undefined,
    aspect: crop,
  });
  return (assets ?? []).map(({ uri, fileName, mimeType, fileSize }) => ({
    uri,
    name: fileName,
    mimeType,
    size: fileSize,
  }));
}
