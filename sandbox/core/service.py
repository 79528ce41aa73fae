"""Serves the program: takes its calls, answers them side by side, and does what the switches say."""
import asyncio
import os
import sys
import traceback

import calls
import journal
import switches
from calls import CallFailure
from core import Core
from journal import to_json
from link import BrokenLink, Link
from listener import ListenerFailure


async def _result(core, method, arguments, switched):
    if failure := switched["errors"]:
        raise CallFailure(failure["code"], failure["message"], failure.get("details"))
    if method == "updateGeoData" and switched["answers"]:
        return await calls.update_geo_data(core, arguments, switched["answers"])
    return await calls.answer(core, method, arguments) if switched["answers"] is None else switched["answers"]


def _error_body(error):
    if isinstance(error, CallFailure):
        return error.body
    if isinstance(error, ListenerFailure):
        return {"code": "listener_not_ready", "message": str(error), "details": error.details}
    traceback.print_exception(error)  # a mistake in this core, or in its switches
    return {"code": "core_failed", "message": repr(error), "details": None}


async def _reply(core, link, request):
    method, arguments = request["method"], request["arguments"]
    delay = 0
    try:
        switched = switches.take(method)
        if switched["silent"]:
            journal.note_call(method, arguments, "null")
            return
        delay = switched["delays"] or 0
        result = to_json(await _result(core, method, arguments, switched))
        journal.note_call(method, arguments, result)
        answer = f'"result":{result}'
    except Exception as error:
        answer = f'"error":{to_json(_error_body(error))}'
        journal.note_call(method, arguments, f"{{{answer}}}")
    await asyncio.sleep(delay / 1000)
    link.send(f'{{"id":{to_json(request["id"])},{answer}}}')


async def _pass_events(link):
    while True:
        for event in journal.new_events():
            link.send_event_text(event)
        await asyncio.sleep(0.05)


async def serve(connection):
    link = Link(*await asyncio.open_unix_connection(sock=connection))
    core = Core(link.send_event)
    running = {asyncio.create_task(_pass_events(link))}
    try:
        while request := await link.receive():
            task = asyncio.create_task(_reply(core, link, request))
            running.add(task)
            task.add_done_callback(running.discard)
    except BrokenLink as error:
        sys.exit(f"The program sent {error}")
    os._exit(0)
