/*
 * Offers a TLS endpoint on top of TestServer. Each object makes its own key and self-signed
 * certificate, and the handler it gives to the TestServer answers a socket with a handshake and a
 * read of one byte. That byte is what separates a client that accepted the certificate from one
 * that broke off.
 */
#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>
#include <string>

#include "TestServer.h"

namespace zandrel {

/// A server with a certificate for "localhost" that it has made itself: nobody vouches for it.
class TlsServer {
public:
    std::uint16_t Port() const { return server.Port(); }
    /// Somebody trusted it enough to send a request.
    bool WasAsked() const { return asked; }

    /// For a test that vouches for it.
    void SaveCertificate(const std::string& file) const {
        // Freeing the BIO closes the file, so the certificate is completely written when this
        // returns.
        const std::unique_ptr<BIO, decltype(&BIO_free)> output(BIO_new_file(file.c_str(), "w"), &BIO_free);
        PEM_write_bio_X509(output.get(), SSL_CTX_get0_certificate(context.get()));
    }

private:
    static std::shared_ptr<SSL_CTX> MakeContext() {
        const std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> key(EVP_RSA_gen(2048), &EVP_PKEY_free);
        const std::unique_ptr<X509, decltype(&X509_free)> certificate(X509_new(), &X509_free);
        X509_gmtime_adj(X509_getm_notBefore(certificate.get()), 0);
        X509_gmtime_adj(X509_getm_notAfter(certificate.get()), 3600);
        X509_set_pubkey(certificate.get(), key.get());
        X509_NAME* name = X509_get_subject_name(certificate.get());
        const auto* text = reinterpret_cast<const unsigned char*>("localhost");
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, text, -1, -1, 0);
        // Issuer and subject are the same name, and the certificate is signed with its own key.
        X509_set_issuer_name(certificate.get(), name);
        const std::unique_ptr<X509_EXTENSION, decltype(&X509_EXTENSION_free)> names(
            X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost"), &X509_EXTENSION_free);
        X509_add_ext(certificate.get(), names.get(), -1);
        // The signature covers the fields set above, so it has to come after the last of them.
        X509_sign(certificate.get(), key.get(), EVP_sha256());
        std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_server_method()), &SSL_CTX_free);
        SSL_CTX_use_certificate(context.get(), certificate.get());
        SSL_CTX_use_PrivateKey(context.get(), key.get());
        return context;
    }

    void ShakeHands(int socket) {
        SSL* connection = SSL_new(context.get());
        SSL_set_fd(connection, socket);
        SSL_accept(connection);
        char byte = 0;
        // A client that refuses the certificate sends no application data, so the read does not
        // return 1 and the flag stays as it was.
        if (SSL_read(connection, &byte, 1) == 1) asked = true;
        SSL_free(connection);
    }

    std::atomic<bool> asked = false;
    // Declared before the server, because the server's handler uses the flag and the context: both
    // exist before it starts and outlast it.
    std::shared_ptr<SSL_CTX> context = MakeContext();
    TestServer server{[this](int socket, const std::string&) { ShakeHands(socket); },
                      TestServer::Reading::LEFT_TO_THE_ANSWER};
};

}  // namespace zandrel
