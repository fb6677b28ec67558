import type { DocumentActions } from '../state/useDocumentActions';
import type { DocumentEditor } from '../state/useDocumentEditor';
import type { DocumentFiles } from '../state/useDocumentFiles';
import type { DocumentsContext } from '../state/useDocumentsContext';
import type { EditorServices } from '../state/useEditorServices';
import type { OpenDocument } from '../state/useOpenDocument';

export type EditorState = DocumentsContext & DocumentEditor & EditorServices;

export type EditorProps = {
  m: EditorState & OpenDocument & DocumentActions & DocumentFiles;
  documentId: string;
};
