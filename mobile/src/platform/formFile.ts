import type { FilePart } from '@/lib/multipart';

/** The phone streams the file from disk by its address; its form takes the plain record. */
export const formFile = async (part: FilePart): Promise<Blob> => part as unknown as Blob;
