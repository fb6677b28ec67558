import * as Location from 'expo-location';

/** Indoors a precise fix may never come, and the mark must still be made. */
const FIX_LIMIT_MS = 15_000;

type GeoCoordinates = { geoLat: string; geoLon: string };

/** One precise position, or null without the permission. A failed or late fix throws. */
export async function tryGetCurrentGeoCoordinates(): Promise<GeoCoordinates | null> {
  const { status } = await Location.requestForegroundPermissionsAsync();
  if (status !== 'granted') return null;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error('Не удалось определить за 15 секунд')), FIX_LIMIT_MS);
  });
  try {
    const fix = Location.getCurrentPositionAsync({ accuracy: Location.Accuracy.High });
    const { coords } = await Promise.race([fix, limit]);
    return { geoLat: String(coords.latitude), geoLon: String(coords.longitude) };
  } finally {
    clearTimeout(timer);
  }
}
