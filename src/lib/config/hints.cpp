/*
 * Holds two notices to the user as tables from language code to text. Both tables have the same
 * set of codes, so a new language needs a row in each, or the two notices would differ in the
 * languages they know. English has no code of its own: its text stands under "default". hints.h
 * must stay included, since a const at namespace scope is private to its source file unless it was
 * declared extern before. The order in which globals of different source files are initialised is
 * not fixed, so another file's global must not copy a text from here while it is being set up.
 */
#include "lib/config/hints.h"

namespace ruxi {

// Each text has two parts, a warning that the app may fail and the advice to free some space, and
// a translation should keep both. Long texts are split over several literals, which the compiler
// joins with nothing in between. The space before a closing quote is therefore part of the
// sentence: without it the English text would read "youfree up". Japanese is split without one,
// because it puts no spaces between words. Norwegian stands under both "nb" and "no" with the same
// words, so a change to one belongs in the other too.
const Translations storageHint = {
    {"default",
     "There is not enough space on the device,which may cause the app to fail. It is recommended that you "
     "free up some space"},
    {"ar", "لا توجد مساحة كافية على الجهاز، وقد يؤدي ذلك إلى تعطل التطبيق. ننصحك بإخلاء بعض المساحة."},
    {"ca", "No hi ha prou espai al dispositiu i l'aplicació podria fallar. Us recomanem alliberar espai."},
    {"cs", "V zařízení není dost místa a aplikace kvůli tomu nemusí fungovat. Doporučujeme uvolnit místo."},
    {"da",
     "Der er ikke nok plads på enheden, og det kan få appen til at fejle. Vi anbefaler, at du frigør plads."},
    {"de",
     "Auf dem Gerät ist nicht genug Speicherplatz frei. Die App könnte dadurch ausfallen. Bitte geben Sie "
     "etwas Speicherplatz frei."},
    {"el",
     "Δεν υπάρχει αρκετός χώρος στη συσκευή και η εφαρμογή μπορεί να μη λειτουργήσει σωστά. Συνιστούμε να "
     "ελευθερώσετε λίγο χώρο."},
    {"es",
     "No hay suficiente espacio en el dispositivo y la aplicación podría fallar. Le recomendamos liberar "
     "espacio."},
    {"fi",
     "Laitteessa ei ole tarpeeksi tilaa, ja sovellus voi siksi lakata toimimasta. Suosittelemme "
     "vapauttamaan tilaa."},
    {"fr",
     "Il n'y a pas assez d'espace sur l'appareil, ce qui peut empêcher l'application de fonctionner. Nous "
     "vous conseillons de libérer de l'espace."},
    {"he", "אין מספיק מקום במכשיר, והאפליקציה עלולה להיכשל. מומלץ לפנות מקום."},
    {"hi", "डिवाइस में पर्याप्त जगह नहीं है, जिससे ऐप बंद हो सकता है। कृपया कुछ जगह खाली करें।"},
    {"hr",
     "Na uređaju nema dovoljno prostora pa aplikacija možda neće raditi. Preporučujemo da oslobodite "
     "prostor."},
    {"hu",
     "Nincs elég hely az eszközön, emiatt az alkalmazás leállhat. Javasoljuk, hogy szabadítson fel helyet."},
    {"id",
     "Ruang di perangkat tidak cukup sehingga aplikasi mungkin gagal. Sebaiknya kosongkan sebagian ruang."},
    {"it",
     "Non c'è abbastanza spazio sul dispositivo e l'app potrebbe non funzionare. Ti consigliamo di liberare "
     "spazio."},
    {"ja",
     "デバイスの空き容量が不足しているため、アプリが正常に動作しない可能性があります。空き容量を増やすことを"
     "おすすめします。"},
    {"ko",
     "기기의 저장 공간이 부족하여 앱이 제대로 작동하지 않을 수 있습니다. 공간을 확보하는 것이 좋습니다."},
    {"ms",
     "Ruang pada peranti tidak mencukupi dan aplikasi mungkin gagal. Anda disyorkan mengosongkan sedikit "
     "ruang."},
    {"nb",
     "Det er ikke nok plass på enheten, og appen kan slutte å virke. Vi anbefaler at du frigjør plass."},
    {"nl",
     "Er is niet genoeg ruimte op het apparaat, waardoor de app kan vastlopen. We raden u aan wat ruimte "
     "vrij te maken."},
    {"no",
     "Det er ikke nok plass på enheten, og appen kan slutte å virke. Vi anbefaler at du frigjør plass."},
    {"pl",
     "Na urządzeniu brakuje miejsca, przez co aplikacja może przestać działać. Zalecamy zwolnienie miejsca."},
    {"pt",
     "Não há espaço suficiente no dispositivo e o aplicativo pode falhar. Recomendamos liberar espaço."},
    {"ro",
     "Nu este suficient spațiu pe dispozitiv, iar aplicația ar putea să nu funcționeze. Vă recomandăm să "
     "eliberați spațiu."},
    {"ru",
     "На устройстве недостаточно места, из-за чего приложение может перестать работать. Рекомендуем "
     "освободить место."},
    {"sk", "V zariadení nie je dosť miesta a aplikácia preto nemusí fungovať. Odporúčame uvoľniť miesto."},
    {"sv",
     "Det finns inte tillräckligt med utrymme på enheten, vilket kan göra att appen slutar fungera. Vi "
     "rekommenderar att du frigör utrymme."},
    {"th", "พื้นที่ในอุปกรณ์ไม่เพียงพอ แอปอาจทำงานผิดพลาด ขอแนะนำให้เพิ่มพื้นที่ว่าง"},
    {"tr", "Cihazda yeterli alan yok, bu nedenle uygulama çalışmayabilir. Biraz yer açmanızı öneririz."},
    {"uk",
     "На пристрої недостатньо місця, через що застосунок може перестати працювати. Радимо звільнити місце."},
    {"vi", "Thiết bị không còn đủ dung lượng, ứng dụng có thể gặp lỗi. Bạn nên giải phóng bớt dung lượng."},
    {"zh_hans", "设备上没有足够的空间,可能会导致此应用失败，建议释放一些空间。"},
    {"zh_hant", "設備上沒有足夠的空間,可能會導致此應用失敗，建議釋放一些空間。"},
};

// Unlike the notice above, this one reports something that has already happened and asks for
// another try. It names no cause, so it fits a failed save whether or not the disk is full; advice
// about space belongs in storageHint. The codes are written as there: lower case, with an
// underscore in "zh_hans" and "zh_hant" for simplified and traditional Chinese. A code spelt in
// another way, such as with a hyphen, would be a different key. "nb" and "no" are again a pair
// with equal text.
const Translations saveHint = {
    {"default", "The data save failed,please try again"},
    {"ar", "تعذّر حفظ البيانات، يُرجى المحاولة مرة أخرى."},
    {"ca", "No s'han pogut desar les dades. Torneu-ho a provar."},
    {"cs", "Data se nepodařilo uložit. Zkuste to prosím znovu."},
    {"da", "Dataene kunne ikke gemmes. Prøv igen."},
    {"de", "Die Daten konnten nicht gespeichert werden. Bitte versuchen Sie es noch einmal."},
    {"el", "Η αποθήκευση των δεδομένων απέτυχε. Δοκιμάστε ξανά."},
    {"es", "No se han podido guardar los datos. Inténtelo de nuevo."},
    {"fi", "Tietojen tallennus epäonnistui. Yritä uudelleen."},
    {"fr", "Les données n'ont pas pu être enregistrées. Veuillez réessayer."},
    {"he", "שמירת הנתונים נכשלה. נסו שוב."},
    {"hi", "डेटा सहेजा नहीं जा सका। कृपया फिर से कोशिश करें।"},
    {"hr", "Spremanje podataka nije uspjelo. Pokušajte ponovno."},
    {"hu", "Az adatok mentése nem sikerült. Próbálja meg újra."},
    {"id", "Data gagal disimpan. Silakan coba lagi."},
    {"it", "Non è stato possibile salvare i dati. Riprova."},
    {"ja", "データを保存できませんでした。もう一度お試しください。"},
    {"ko", "데이터를 저장하지 못했습니다. 다시 시도해 주세요."},
    {"ms", "Data gagal disimpan. Sila cuba lagi."},
    {"nb", "Dataene kunne ikke lagres. Prøv igjen."},
    {"nl", "De gegevens konden niet worden opgeslagen. Probeer het opnieuw."},
    {"no", "Dataene kunne ikke lagres. Prøv igjen."},
    {"pl", "Nie udało się zapisać danych. Spróbuj ponownie."},
    {"pt", "Não foi possível salvar os dados. Tente novamente."},
    {"ro", "Datele nu au putut fi salvate. Încercați din nou."},
    {"ru", "Не удалось сохранить данные. Попробуйте ещё раз."},
    {"sk", "Údaje sa nepodarilo uložiť. Skúste to znova."},
    {"sv", "Det gick inte att spara data. Försök igen."},
    {"th", "บันทึกข้อมูลไม่สำเร็จ โปรดลองอีกครั้ง"},
    {"tr", "Veriler kaydedilemedi. Lütfen tekrar deneyin."},
    {"uk", "Не вдалося зберегти дані. Спробуйте ще раз."},
    {"vi", "Không lưu được dữ liệu. Vui lòng thử lại."},
    {"zh_hans", "数据保存失败,请重试"},
    {"zh_hant", "數據保存失敗,請重試"},
};

}  // namespace ruxi
