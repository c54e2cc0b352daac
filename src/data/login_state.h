// Who is logged in, where, and how the program got there.
#pragma once
#include "model_value.h"
#include "pch.h"

class LoginState {
  MODEL_VALUE(std::string, account, setAccount)
  MODEL_VALUE(std::string, uid, setUid)              // the account service's name for the account
  MODEL_VALUE(std::string, pid, setPID)              // the channel's
  MODEL_VALUE(std::string, signature, setSignature)  // of the HTTP login; "": log in first
  MODEL_VALUE(int, isBind, setIsBind)                // 1: the account belongs to a sub-channel
  MODEL_VALUE(std::string, subChannel, setSubChannel)

  MODEL_VALUE(int, serverId, setServerId)  // the chosen server
  MODEL_VALUE(std::string, serverName, setServerName)
  MODEL_VALUE(int, id, setId)                      // the server of the connection
  MODEL_VALUE(int64_t, serverTime, setServerTime)  // of its last answer to a ping

  MODEL_VALUE(std::string, version, setVersion)  // of the resources; "-1" after a failed update
  MODEL_VALUE(bool, isNeedDownloadNewVersion, setIsNeedDownloadNewVersion)
  MODEL_VALUE(std::string, httpError, setHttpError)       // why the update failed
  MODEL_VALUE(bool, verifyingUpdate, setVerifyingUpdate)  // the channel's SDK has checked for an update

  MODEL_VALUE(bool, reconnection, setReconnection)        // from a reconnection until the next main screen
  MODEL_VALUE(bool, restartGameFlag, setRestartGameFlag)  // the server said that it restarts

  MODEL_VALUE(std::string, chargeStr, setChargeStr)  // the purchase under way
  MODEL_VALUE(std::string, billno, setBillno)
};
