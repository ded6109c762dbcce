/*
 * Encrypts texts with AES-256-GCM under a key from the settings folder and stores them as Base64.
 * Protect goes from UTF-8 over nonce, encrypted bytes and tag to Base64, and Unprotect takes the
 * same way back. Both get the key through GetKey, which makes the key file when there is none that
 * can be used. Failures come out as empty strings, so an empty result of Unprotect doesn't tell a
 * failure from an empty text.
 */
#include "OS_ProtectedText.h"

#include "API_Assert.h"
#include "OS_SettingsFolder.h"

#include <openssl/evp.h>
#include <openssl/rand.h>
#include <unistd.h>
#include <fstream>

namespace OS {
namespace {

// A protected text is the Base64 of nonce, encrypted bytes and tag.
constexpr std::size_t keySize = 32;
// This is the length that OpenSSL assumes for GCM, so neither direction has to set it.
constexpr std::size_t nonceSize = 12;
constexpr std::size_t tagSize = 16;

using BytesT = std::vector<unsigned char>;
using CipherT = std::unique_ptr<EVP_CIPHER_CTX, void (*)(EVP_CIPHER_CTX*)>;

BytesT ReadKey(const std::filesystem::path& file)
{
    BytesT key(keySize);
    std::ifstream stream(file, std::ios::binary);
    stream.read(reinterpret_cast<char*>(key.data()), keySize);
    // A missing or short file gives no key at all, not one filled up with zeros.
    return stream.gcount() == keySize ? key : BytesT();
}

/// Written aside and then linked, so that two programs that start at once get the same key.
void MakeKey(const std::filesystem::path& file)
{
    // The file lies in the same folder because a hard link cannot lead to another file system.
    std::string aside = file.string() + "-XXXXXX";
    const int descriptor = mkostemp(aside.data(), 0);  // readable by this user only
    if (descriptor < 0) {
        return;
    }
    unsigned char key[keySize];
    // The bytes have to be on the disk before the name appears, or a crash could leave a key file
    // without its content.
    if (RAND_bytes(key, keySize) == 1 && write(descriptor, key, keySize) == static_cast<ssize_t>(keySize) &&
        fsync(descriptor) == 0) {
        // If the name is already taken, link fails and the other program's key stays. The result
        // doesn't matter, since GetKey reads whatever file is there afterwards.
        static_cast<void>(!link(aside.c_str(), file.c_str()));
    }
    close(descriptor);
    unlink(aside.c_str());
}

BytesT GetKey()
{
    const auto folder = GetSettingsFolder();
    if (folder.empty()) {
        return {};
    }
    const auto file = folder / "text.key";
    BytesT key = ReadKey(file);
    if (key.empty()) {
        std::error_code ignored;
        // For a missing file file_size returns the largest value, so only an existing file that is
        // too short is removed. If it stayed, link could not put the new key in its place.
        if (std::filesystem::file_size(file, ignored) < keySize) {
            unlink(file.c_str());  // cut off: nothing can be restored with it
        }
        MakeKey(file);
        key = ReadKey(file);
    }
    return key;
}

BytesT Encrypt(const std::string& text, const BytesT& key)
{
    // GCM keeps the length: a text of 5 bytes gives 12 + 5 + 16 = 33 bytes.
    BytesT result(nonceSize + text.size() + tagSize);
    const CipherT cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    unsigned char* bytes = result.data() + nonceSize;
    int size = 0;
    // Each text gets a new random nonce, because GCM must not see the same nonce twice under one
    // key.
    const bool done = RAND_bytes(result.data(), nonceSize) == 1 &&
                      EVP_EncryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, key.data(), result.data()) == 1 &&
                      EVP_EncryptUpdate(cipher.get(), bytes, &size, reinterpret_cast<const unsigned char*>(text.data()),
                                        static_cast<int>(text.size())) == 1 &&
                      EVP_EncryptFinal_ex(cipher.get(), bytes + size, &size) == 1 &&
                      EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_GET_TAG, tagSize, bytes + text.size()) == 1;
    return done ? result : BytesT();
}

std::string Decrypt(BytesT bytes, const BytesT& key)
{
    // This also catches the empty result of FromBase64, and it keeps the subtraction below from
    // wrapping round.
    if (bytes.size() < nonceSize + tagSize) {
        return {};
    }
    std::string text(bytes.size() - nonceSize - tagSize, 0);
    const CipherT cipher(EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free);
    auto* out = reinterpret_cast<unsigned char*>(text.data());
    int size = 0;
    // The tag has to be set before the final call, which compares it. Until then the text is
    // unproven, so it is thrown away if any step fails.
    const bool done =
        EVP_DecryptInit_ex(cipher.get(), EVP_aes_256_gcm(), nullptr, key.data(), bytes.data()) == 1 &&
        EVP_DecryptUpdate(cipher.get(), out, &size, bytes.data() + nonceSize, static_cast<int>(text.size())) == 1 &&
        EVP_CIPHER_CTX_ctrl(cipher.get(), EVP_CTRL_GCM_SET_TAG, tagSize, bytes.data() + bytes.size() - tagSize) == 1 &&
        EVP_DecryptFinal_ex(cipher.get(), out + size, &size) == 1;
    return done ? text : std::string();
}

std::string ToBase64(const BytesT& bytes)
{
    // Four characters for every three bytes begun, and one for the zero that EVP_EncodeBlock adds:
    // 33 bytes need 44 + 1. The returned length leaves the zero out.
    std::string text((bytes.size() + 2) / 3 * 4 + 1, 0);
    text.resize(
        EVP_EncodeBlock(reinterpret_cast<unsigned char*>(text.data()), bytes.data(), static_cast<int>(bytes.size())));
    return text;
}

BytesT FromBase64(const std::string& text)
{
    BytesT bytes(text.size() / 4 * 3 + 3);
    const int size = EVP_DecodeBlock(bytes.data(), reinterpret_cast<const unsigned char*>(text.data()),
                                     static_cast<int>(text.size()));
    if (size < 0) {
        return {};
    }
    // EVP_DecodeBlock counts padding as decoded zeros: "QQ==" gives 3 bytes, of which 3 - 2 = 1 is
    // real.
    const auto padding = text.size() - std::min(text.find_last_not_of('=') + 1, text.size());
    bytes.resize(size - std::min<std::size_t>(padding, 2));
    return bytes;
}

}  // namespace

StringC Protect(const StringC& text)
{
    if (text.IsEmpty()) {
        return {};
    }
    const BytesT key = GetKey();
    const BytesT bytes = VERIFY(!key.empty()) ? Encrypt(text.ToUtf8(), key) : BytesT();
    return StringC(ToBase64(bytes));
}

StringC Unprotect(const StringC& text)
{
    if (text.IsEmpty()) {
        return {};
    }
    const BytesT key = GetKey();
    return key.empty() ? StringC() : StringC(Decrypt(FromBase64(text.ToUtf8()), key));
}

}  // namespace OS
