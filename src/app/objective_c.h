#pragma once

#include <objc/message.h>
#include <objc/runtime.h>

// Sends a message to one of the Mac's own objects. The types must be those that its class declares; a BOOL is a
// `signed char`, which serves on every processor.
template <class Result, class... Arguments>
Result send(id object, const char *message, Arguments... arguments) {
  return reinterpret_cast<Result (*)(id, SEL, Arguments...)>(objc_msgSend)(object, sel_registerName(message),
                                                                           arguments...);
}

// Sends a message to a class.
template <class Result, class... Arguments>
Result send(const char *className, const char *message, Arguments... arguments) {
  return send<Result>(reinterpret_cast<id>(objc_getClass(className)), message, arguments...);
}

// Has the system ask `answer` from here on, and not Qt, whose delegate of the application has a method for the
// question.
template <class Answer>
void answerSystem(const char *question, Answer *answer) {
  const id delegate = send<id>(send<id>("NSApplication", "sharedApplication"), "delegate");
  method_setImplementation(class_getInstanceMethod(object_getClass(delegate), sel_registerName(question)),
                           reinterpret_cast<IMP>(answer));
}
