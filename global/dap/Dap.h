#pragma once

#include "basis/json/JsonForm.h"

/// What the studio sends to debug adapters. A member has the name of its field with a lower-case first
/// letter; what is optional and absent isn't written. Lines count from 1.
namespace Tervan::Global::Dap {

struct InitializeRequestArguments {
    std::optional<std::u16string> ClientID, ClientName, AdapterID, Locale;
    bool LinesStartAt1 = true, ColumnsStartAt1 = true;
    std::optional<std::u16string> PathFormat;
    bool SupportsVariableType = false, SupportsVariablePaging = false, SupportsRunInTerminalRequest = false,
         SupportsStartDebuggingRequest = false;
    TERVAN_VERBUND(InitializeRequestArguments, ClientID, ClientName, AdapterID, Locale, LinesStartAt1,
                   ColumnsStartAt1, PathFormat, SupportsVariableType, SupportsVariablePaging,
                   SupportsRunInTerminalRequest, SupportsStartDebuggingRequest)
};

struct Source {
    std::optional<std::u16string> Name, Path;
    std::optional<int32_t> SourceReference;
    TERVAN_VERBUND(Source, Name, Path, SourceReference)
};

struct SourceBreakpoint {
    int32_t Line = 0;
    std::optional<std::u16string> Condition, HitCondition, LogMessage;
    TERVAN_VERBUND(SourceBreakpoint, Line, Condition, HitCondition, LogMessage)
};

struct SetBreakpointsArguments {
    std::optional<Dap::Source> Source;
    std::optional<std::vector<SourceBreakpoint>> Breakpoints;
    TERVAN_VERBUND(SetBreakpointsArguments, Source, Breakpoints)
};

struct StackTraceArguments {
    int32_t ThreadId = 0, StartFrame = 0, Levels = 0;
    TERVAN_VERBUND(StackTraceArguments, ThreadId, StartFrame, Levels)
};

struct ScopesArguments {
    int32_t FrameId = 0;
    TERVAN_VERBUND(ScopesArguments, FrameId)
};

struct VariablesArguments {
    int32_t VariablesReference = 0;
    std::optional<int32_t> Start, Count;
    TERVAN_VERBUND(VariablesArguments, VariablesReference, Start, Count)
};

struct EvaluateArguments {
    std::optional<std::u16string> Expression;
    std::optional<int32_t> FrameId;
    std::optional<std::u16string> Context; ///< "hover", "watch" or "repl"
    TERVAN_VERBUND(EvaluateArguments, Expression, FrameId, Context)
};

struct SetVariableArguments {
    int32_t VariablesReference = 0; ///< what holds the variable
    std::optional<std::u16string> Name, Value;
    TERVAN_VERBUND(SetVariableArguments, VariablesReference, Name, Value)
};

struct ThreadArguments {
    int32_t ThreadId = 0;
    TERVAN_VERBUND(ThreadArguments, ThreadId)
};

struct DisconnectArguments {
    bool Restart = false, TerminateDebuggee = false;
    TERVAN_VERBUND(DisconnectArguments, Restart, TerminateDebuggee)
};

struct TerminateArguments {
    bool Restart = false;
    TERVAN_VERBUND(TerminateArguments, Restart)
};

struct SourceArguments {
    std::optional<Dap::Source> Source;
    int32_t SourceReference = 0;
    TERVAN_VERBUND(SourceArguments, Source, SourceReference)
};

/// The answer to "runInTerminal".
struct RunInTerminalResponse {
    std::optional<int32_t> ProcessId;
    TERVAN_VERBUND(RunInTerminalResponse, ProcessId)
};

} // namespace Tervan::Global::Dap
