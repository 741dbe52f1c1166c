#pragma once

namespace Kstx {

// What a call on the drawing database answers. 0 is success, everything else names the reason.
enum ErrorStatus {
  eOk = 0,
  eInvalidInput,
  eOutOfRange,
  eNullObjectId,
  eNullPtr,
  eKeyNotFound = 22,
  eDuplicateKey,
  eInvalidKey,
  eNotThatKindOfClass,
  eNotOpenForRead,
  eNotOpenForWrite,
  eWasOpenForRead,
  eWasOpenForWrite,
  eWasErased = 80,
  eWasNotifying = 87,  // a reader may still be upgraded
  eOnLockedLayer = 94,
  eNoDatabase,
  eAlreadyInDb,
  eNotInDatabase,
  eWrongDatabase,
  eIllegalReplacement,
  eInvalidContext,
  eFilerError,
  eEndOfFile,
  eFileNotFound,
  eFileAccess,
  eFileWrite,
  eBadDwgFile,
  eFileVersion,
  eNotApplicable,
  eCannotScaleNonUniformly,
  eUserCancelled = 430,
  eNoDocument = 506,
};

}  // namespace Kstx

// What a prompt answers.
constexpr int RTNORM = 5100;
constexpr int RTNONE = 5000;
constexpr int RTERROR = -5001;
constexpr int RTCAN = -5002;
constexpr int RTREJ = -5003;
constexpr int RTKWORD = -5005;
constexpr int RTCUT = -5008;
