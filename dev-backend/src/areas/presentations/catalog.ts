import type { PresentationDesignMood, PresentationDesignTheme } from '@/api/presentationsApi';

// biome-ignore format: a table
const PALETTES = [
  ['business', 'Деловая синяя', '#1d4e89', '#7c9cc6', '#f59e0b', '#ffffff', '#eef2f7', '#14243a', '#6b798e', 12],
  ['graphite', 'Тёмный графит', '#60a5fa', '#94a3b8', '#34d399', '#111827', '#1f2937', '#f9fafb', '#9ca3af', 8],
  ['terracotta', 'Тёплая терракота', '#b4532a', '#d9a273', '#3f6b55', '#fdf6ee', '#f5e6d3', '#3b2417', '#8a6f5c', 18],
  ['forest', 'Спокойная зелёная', '#166534', '#86b89a', '#ca8a04', '#f4faf5', '#e0efe3', '#12291a', '#5f7a68', null],
] as const;

export const THEMES: PresentationDesignTheme[] = PALETTES.map(
  ([key, labelRu, primary, secondary, accent, background, surface, text, muted, radiusPx]) => {
    return { key, labelRu, primary, secondary, accent, background, surface, text, muted, radiusPx };
  },
);

export const MOODS: PresentationDesignMood[] = [
  { key: 'strict', labelRu: 'Строго и уверенно', themeKey: 'business' },
  { key: 'bold', labelRu: 'Смело и современно', themeKey: 'graphite' },
  { key: 'warm', labelRu: 'Тепло и по-домашнему', themeKey: 'terracotta' },
  { key: 'neutral', labelRu: 'Нейтрально' },
];
