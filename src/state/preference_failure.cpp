#include "preference_failure.h"

#include <system_error>

#include "event_log.h"
#include "failure_type.h"

namespace {

struct Diagnosis {
  QString code;
  QString systemError = {};
};

QString codeOfSystemError(int error) {
  switch (error) {
    case EACCES:
    case EPERM:
    case EROFS:
      return "PREF-ACCESS";
    case ENOSPC:
    case EDQUOT:
      return "PREF-DISK";
    case EBUSY:
      return "PREF-LOCKED";
    default:
      return "PREF-IO";
  }
}

Diagnosis diagnose(const QString &operation, const std::exception_ptr &cause) {
  try {
    std::rethrow_exception(cause);
  } catch (const PreferenceStorageException &failure) {
    return {failure.diagnosticCode};
  } catch (const FormatError &) {
    return {"PREF-FORMAT"};
  } catch (const std::system_error &failure) {
    const int error = failure.code().value();
    return {codeOfSystemError(error), QStringLiteral("，系统错误码 %1").arg(error)};
  } catch (...) {
    return {operation == "decode" ? "PREF-FORMAT" : "PREF-STORAGE"};
  }
}

QString operationText(const QString &operation) {
  if (operation == "initialize") return "初始化本地配置";
  if (operation == "read") return "读取本地配置";
  if (operation == "decode") return "解析本地配置";
  return "保存本地配置";
}

QString reasonText(const QString &code) {
  if (code == "PREF-FORMAT") return "配置文件不完整或格式无效";
  if (code == "PREF-ACCESS") return "配置目录或文件访问被拒绝，请检查访问权限";
  if (code == "PREF-LOCKED") return "配置文件被占用，请退出其他客户端后重试";
  if (code == "PREF-DISK") return "磁盘空间不足或存储空间不可用";
  if (code == "PREF-IO") return "文件读写失败";
  return "本地存储组件未能完成操作";
}

std::string userText(const QString &operation, const std::exception_ptr &cause) {
  const auto [code, systemError] = diagnose(operation, cause);
  return (operationText(operation) + "失败：" + reasonText(code) + "（" + code + systemError + "）。").toStdString();
}

}  // namespace

PreferenceStorageException::PreferenceStorageException(const QString &operation, std::exception_ptr cause)
    : std::runtime_error(userText(operation, cause)),
      operation(operation),
      cause(cause),
      diagnosticCode(diagnose(operation, cause).code) {}

PreferenceStorageException preferenceFailure(const QString &operation, std::exception_ptr cause) {
  try {
    std::rethrow_exception(cause);
  } catch (const PreferenceStorageException &failure) {
    return failure;
  } catch (...) {
    const PreferenceStorageException failure(operation, cause);
    EventLog::shared().record(
        "preferences.failed",
        {{"operation", operation}, {"diagnostic_code", failure.diagnosticCode}, {"error_type", failureType(cause)}});
    return failure;
  }
}
