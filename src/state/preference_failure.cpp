#include "preference_failure.h"

#include <system_error>

#include "database_error.h"
#include "event_log.h"
#include "failure_type.h"
#include "failures.h"

namespace {

struct Diagnosis {
  QString code;
  std::optional<int> systemError = {};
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
  } catch (const CoreStartException &failure) {
    if (failure.cause) return diagnose(operation, failure.cause);
    return {"PREF-STORAGE"};
  } catch (const DatabaseError &failure) {
    return {failure.code() == DatabaseError::Code::diskFull ? "PREF-DISK" : "PREF-STORAGE"};
  } catch (const std::system_error &failure) {
    const int error = failure.code().value();
    return {codeOfSystemError(error), error};
  } catch (...) {
    return {operation == "decode" ? "PREF-FORMAT" : "PREF-STORAGE"};
  }
}

QString operationText(const QString &operation) {
  if (operation == "initialize") return qtTrId("初始化本地配置");
  if (operation == "read") return qtTrId("读取本地配置");
  if (operation == "decode") return qtTrId("解析本地配置");
  return qtTrId("保存本地配置");
}

QString reasonText(const QString &code) {
  if (code == "PREF-FORMAT") return qtTrId("配置文件不完整或格式无效");
  if (code == "PREF-ACCESS") return qtTrId("配置目录或文件访问被拒绝，请检查访问权限");
  if (code == "PREF-LOCKED") return qtTrId("配置文件被占用，请退出其他客户端后重试");
  if (code == "PREF-DISK") return qtTrId("磁盘空间不足或存储空间不可用");
  if (code == "PREF-IO") return qtTrId("文件读写失败");
  return qtTrId("本地存储组件未能完成操作");
}

std::string userText(const QString &operation, const std::exception_ptr &cause) {
  const auto [code, systemError] = diagnose(operation, cause);
  const QString codes = systemError ? qtTrId("%1，系统错误码 %2").arg(code, QString::number(*systemError)) : code;
  return qtTrId("%1失败：%2（%3）。").arg(operationText(operation), reasonText(code), codes).toStdString();
}

}  // namespace

PreferenceStorageException::PreferenceStorageException(const QString &operation, std::exception_ptr cause)
    : std::runtime_error(userText(operation, cause)),
      operation(operation),
      cause(cause),
      diagnosticCode(diagnose(operation, cause).code) {}

bool isDiskFull(const std::exception_ptr &failure) { return diagnose("write", failure).code == "PREF-DISK"; }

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
