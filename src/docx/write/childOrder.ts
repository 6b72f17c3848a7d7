/** The order that the file format wants for the children of some elements. */
const CHILD_ORDER = new Map(
  Object.entries({
    "w:pPr": `pStyle keepNext keepLines pageBreakBefore framePr widowControl numPr suppressLineNumbers
      pBdr shd tabs suppressAutoHyphens kinsoku wordWrap overflowPunct topLinePunct autoSpaceDE
      autoSpaceDN bidi adjustRightInd snapToGrid spacing ind contextualSpacing mirrorIndents
      suppressOverlap jc textDirection textAlignment textboxTightWrap outlineLvl divId cnfStyle rPr
      sectPr pPrChange`,
    "w:rPr": `ins del moveFrom moveTo rStyle rFonts b bCs i iCs caps smallCaps strike dstrike outline
      shadow emboss imprint noProof snapToGrid vanish webHidden color spacing w kern position sz szCs
      highlight u effect bdr shd fitText vertAlign rtl cs em lang eastAsianLayout specVanish oMath
      rPrChange`,
    "w:sectPr": `headerReference footerReference footnotePr endnotePr type pgSz pgMar paperSrc pgBorders
      lnNumType pgNumType cols formProt vAlign noEndnote titlePg textDirection bidi rtlGutter docGrid
      printerSettings sectPrChange`,
    "w:sdtPr": `rPr alias tag id lock placeholder temporary showingPlcHdr dataBinding label tabIndex
      comboBox date dropDownList picture text`,
    "w:tblPr": `tblStyle tblpPr tblOverlap bidiVisual tblStyleRowBandSize tblStyleColBandSize tblW jc
      tblCellSpacing tblInd tblBorders shd tblLayout tblCellMar tblLook tblCaption tblDescription
      tblPrChange`,
    "w:trPr": `cnfStyle divId gridBefore gridAfter wBefore wAfter cantSplit trHeight tblHeader
      tblCellSpacing jc hidden ins del trPrChange`,
    "w:tcPr": `cnfStyle tcW gridSpan hMerge vMerge tcBorders shd noWrap tcMar textDirection tcFitText
      vAlign hideMark headers cellIns cellDel cellMerge tcPrChange`,
  }).map(([parent, names]) => [parent, names.split(/\s+/).map((name) => `w:${name}`)]),
);

/** Empty for an element whose children need no order. */
export const childOrderOf = (parent: string): readonly string[] => CHILD_ORDER.get(parent) ?? [];

/** Adds the text of an element at its place among others; what `order` does not name is passed over. */
export function insertInOrder(children: string[], child: string, order: readonly string[]) {
  const rank = order.indexOf(elementName(child));
  const next = children.findIndex((other) => rank < order.indexOf(elementName(other)));
  children.splice(next < 0 || rank < 0 ? children.length : next, 0, child);
}

/** The name of the element that a text begins with, prefix included; "" when it begins with none. */
export const elementName = (text: string) => /^<([^\s/>]+)/.exec(text)?.[1] ?? "";
