/*
 * Holds sample paragraphs in many scripts, each with the font to shape it in and the HarfBuzz
 * features to turn off for a fair comparison. The benchmark walks the table and hands font and
 * feature list to Referent, so a new entry brings two new benchmarks. Entries are filled by
 * position, which ties them to the order of the fields.
 */
#pragma once

#include <string_view>

namespace Tervan::Global::Text {

/// A paragraph of real text in a script, from the Universal Declaration of Human Rights.
struct Textprobe {
    // First half of the benchmark's name, as in "Latein/TextShaper". It should be unique, or
    // results can't be told apart.
    const char* Name;
    // Passed to Referent, whose font then serves both sides of the benchmark. The thread test
    // ignores it and shapes all samples in NotoSansDevanagari.
    const char* Schrift;
    /// Features that the referee has by itself and we don't.
    const char* Ohne;
    // Views a literal, so it lives as long as the program. Its size counts code points, not bytes,
    // and is what the benchmark reports as items per round. The thread test wants more than 1000
    // glyphs from all texts together, which limits how far the table can shrink.
    std::u32string_view Text;
};

// A list in HarfBuzz's notation, where a minus turns a feature off. "liga" and "clig" are absent
// here, so ordinary ligatures stay on.
constexpr const char* OhneAllgemein = "-kern,-calt,-rlig,-locl,-rclt";
// Other than OhneAllgemein this leaves "calt" and "rlig" on, but turns off "liga", "clig" and
// "mkmk", the placing of marks on marks.
constexpr const char* OhneHebraeisch = "-kern,-liga,-clig,-locl,-rclt,-mkmk";
// For scripts that depend on contextual and required forms: HarfBuzz keeps all of those and loses
// just its kerning.
constexpr const char* OhneKerning = "-kern";

// clang-format off
constexpr Textprobe Textproben[] = {
    {"Latein", "NotoSans", OhneAllgemein,
     U"Da die Anerkennung der angeborenen Würde und der gleichen und unveräußerlichen "
     U"Rechte aller Mitglieder der Gemeinschaft der Menschen die Grundlage von Freiheit, "
     U"Gerechtigkeit und Frieden in der Welt bildet,"},
    {"Griechisch", "NotoSans", OhneAllgemein,
     U"Επειδή έχει ουσιαστική σημασία να προστατεύονται τα ανθρώπινα δικαιώματα από ένα "
     U"καθεστώς δικαίου, ώστε ο άνθρωπος να μην αναγκάζεται να προσφεύγει, ως έσχατο "
     U"καταφύγιο, στην εξέγερση κατά της τυραννίας και της καταπίεσης."},
    {"Kyrillisch", "NotoSans", OhneAllgemein,
     U"Принимая во внимание, что признание достоинства, присущего всем членам человеческой "
     U"семьи, и равных и неотъемлемых прав их является основой свободы, справедливости и "
     U"всеобщего мира; и"},
    {"Armenisch", "NotoSansArmenian", OhneAllgemein,
     U"Քանզի մարդկային ընտանիքի բոլոր անդամներին ներհատուկ արժանապատվությունը և հավասար ու "
     U"անօտարելի իրավունքները աշխարհի ազատության, արդարության ու խաղաղության հիմքն են․"},
    {"Thai", "NotoSansThai", OhneAllgemein,
     U"โดยที่การยอมรับศักดิ์ศรีแต่กำเนิด "
     U"และสิทธิที่เท่าเทียมกันและที่ไม่อาจเพิกถอนได้ของสมาชิกทั้งมวลแห่งครอบครัวมนุษยชาติ "
     U"เป็นพื้นฐานแห่งอิสรภาพ ความยุติธรรม และสันติภาพในโลก"},
    {"Arabisch", "NotoNaskhArabic", OhneKerning,
     U"لمّا كان الاعتراف بالكرامة المتأصلة في جميع أعضاء الأسرة البشرية وبحقوقهم المتساوية "
     U"الثابتة هو أساس الحرية والعدل والسلام في العالم."},
    {"Hebraeisch", "NotoSansHebrew", OhneHebraeisch,
     U"הואיל והכרה בכבוד הטבעי אשר לכל בני משפחת האדם ובזכויותיהם השוות והבלתי נפקעות הוא "
     U"יסוד החופש, הצדק והשלום בעולם."},
    {"Devanagari", "NotoSansDevanagari", OhneKerning,
     U"चूंकि मानव परिवार के सभी सदस्यों के जन्मजात गौरव और समान तथा अविच्छिन्न अधिकार की "
     U"स्वीकृति ही विश्व-शान्ति, न्याय और स्वतन्त्रता की बुनियाद है,"},
    {"Bengalisch", "NotoSansBengali", OhneKerning,
     U"যেহেতু মানব পরিবারের সকল সদস্যের সমান ও অবিচ্ছেদ্য অধিকারসমূহ এবং সহজাত মর্যাদার "
     U"স্বীকৃতি\u200Cই হচ্ছে বিশ্বে শান্তি, স্বাধীনতা এবং ন্যায়বিচারের ভিত্তি;"},
    {"Tamil", "NotoSansTamil", OhneKerning,
     U"மனிதக் குடும்பத்தினைச் சேர்ந்த யாவரதும் உள்ளார்ந்த மரியாதையையும், அவர்கள் யாவரதும் "
     U"சமமான, மாற்றத்திற்குட்படுத்த முடியாத உரிமைகளையும் அங்கீகரித்தலே உலகத்தில் "
     U"சுதந்திரம், நீதி, அமைதி என்பவற்றுக்கு அடிப்படையாகவுள்ளதாதலாலும்,"},
    {"Telugu", "NotoSansTelugu", OhneKerning,
     U"నిష్ఠురపాలనా ప్రజాపీడనములపై, గత్యంతరము లేక, మానవుడు తిరుగుబాటు చేయవలసిన బలాత్కార "
     U"పరిస్థితులు ఏర్పడకుండనుండవలయునన్నచో మానవస్వత్వములు విధినియమముచే పరిరక్షితములగుట "
     U"ముఖ్యము."},
    {"Kannada", "NotoSansKannada", OhneKerning,
     U"ಮಾನವ ಕುಟುಂಬದ ಸಮಸ್ತ ಸದಸ್ಯರ ಸಹಜ ಗೌರವವನ್ನೂ ಸಮಾನವೂ ಅನನ್ಯಹಾರ್ಯವೂ ಆದ ಹಕ್ಕುಗಳನ್ನು "
     U"ಅಂಗೀಕರಿಸುವುದು ಪ್ರಪಂಚದಲ್ಲಿ ಸ್ವಾತಂತ್ರ್ಯದ ಧರ್ಮಶಾಂತತೆಗಳ ತಳಹದಿಯಾಗಿರುವುದರಿಂದಲೂ."},
    {"Malayalam", "NotoSansMalayalam", OhneKerning,
     U"മനുഷ്യരെല്ലാവരും തുല്യാവകാശങ്ങളോടും അന്തസ്സോടും സ്വാതന്ത്ര്യത്തോടുംകൂടി "
     U"ജനിച്ചിട്ടുള്ളവരാണ്\u200C. അന്യോന്യം ഭ്രാതൃഭാവത്തോടെ പെരുമാറുവാനാണ്\u200C മനുഷ്യന്നു "
     U"വിവേകബുദ്ധിയും മനസ്സാക്ഷിയും സിദ്ധമായിരിക്കുന്നത്\u200C."},
    {"Khmer", "NotoSansKhmer", OhneKerning,
     U"មនុស្សគ្រប់រូប មានសិទ្ធិស្វែងរក និងទទួលកន្លែងជ្រកកោន ក្នុងប្រទេសដទៃទៀត "
     U"ក្នុងករណីមានការធ្វើទុក្ខបុកម្នេញមកលើខ្លួន។"},
    {"Birmanisch", "NotoSansMyanmar", OhneKerning,
     U"မည်သူကိုမျှ ညှဉ်းပန်းနှိပ်စက်ခြင်း၊ သို့တည်းမဟုတ် ရက်စက်ကြမ်းကြုတ်စွာ လူမဆန်စွာ "
     U"ဂုဏ်ငယ်စေသောဆက်ဆံမှု မပြုရ၊ သို့တည်းမဟုတ် အပြစ်ဒဏ် ပေးခြင်းမပြုရ။"},
};
// clang-format on

} // namespace Tervan::Global::Text
