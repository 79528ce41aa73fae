#include "crypto.h"

#include <QTest>

#include "json.h"

// Test case 16 that was published with GCM.
const QByteArray key = QByteArray::fromHex("feffe9928665731c6d6a8f9467308308feffe9928665731c6d6a8f9467308308");
const QByteArray associated = QByteArray::fromHex("feedfacedeadbeeffeedfacedeadbeefabaddad2");
const QByteArray text = QByteArray::fromHex(
    "d9313225f88406e5a55909c5aff5269a86a7a9531534f7da2e4c303d8a318a721c3c0c95956809532fcf0e2449a6b525b16aedf5aa0de657"
    "ba637b39");
const SealedBox box{
    .nonce = QByteArray::fromHex("cafebabefacedbaddecaf888"),
    .cipherText = QByteArray::fromHex("522dc1f099567d07f47f37a32a84427d643a8cdcbfe5c0c97598a2bd2555d1aa8cb08e48590dbb3d"
                                      "a7b08b1056828838c5f61e6393ba7a0abcc9f662"),
    .tag = QByteArray::fromHex("76fc6ece0f4e1768cddf8853bb2d551b")};

class CryptoTest : public QObject {
  Q_OBJECT
 private slots:
  void opensWhatOthersSealed() { QCOMPARE(openBox(key, box, associated), text); }

  void opensWhatItSealed() {
    for (const QByteArray &plain : {text, QByteArray()})
      QCOMPARE(openBox(key, sealBox(key, plain, associated), associated), plain);
    QVERIFY(sealBox(key, text, associated).nonce != sealBox(key, text, associated).nonce);
  }

  void refusesWhatWasChanged() {
    SealedBox changed = box;
    changed.cipherText[3] = 'x';
    SealedBox cut = box;
    cut.tag.chop(12);  // four bytes can be guessed
    QVERIFY_THROWS_EXCEPTION(DecryptionFailure, openBox(key, changed, associated));
    QVERIFY_THROWS_EXCEPTION(DecryptionFailure, openBox(key, cut, associated));
    SealedBox shortNonce = box;
    shortNonce.nonce.chop(1);
    QVERIFY_THROWS_EXCEPTION(DecryptionFailure, openBox(key, shortNonce, associated));
    QVERIFY_THROWS_EXCEPTION(DecryptionFailure, openBox(key, box, "other"));
  }

  void readsStrictBase64AsItIsWritten() {
    for (int size = 1; size < 100; ++size) {
      const QByteArray bytes = randomBytes(size);
      QCOMPARE(decodeBase64UrlStrict(base64UrlNoPad(bytes)), bytes);
    }
    for (const QByteArray other :
         {"", "A", "AAAAA", "AB", "AAB", "AA==", "AAA=", "AA=A", "+/8", "-_9", " AAA", "AAA\n", "A AA"})
      QVERIFY_THROWS_EXCEPTION(FormatError, decodeBase64UrlStrict(other));
  }

  void readsBothBase64Alphabets() {
    for (const char *same : {"-_8=", "+/8=", "-_8"}) QCOMPARE(fromBase64(same), QByteArray("\xfb\xff"));
    for (const char *broken : {"-_8=x", "a b", "ä", "-", "-_8AA", "A==="})
      QVERIFY_THROWS_EXCEPTION(FormatError, fromBase64(broken));
  }
};
QTEST_GUILESS_MAIN(CryptoTest)
#include "crypto_test.moc"
