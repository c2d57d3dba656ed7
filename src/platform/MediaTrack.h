#pragma once

#include "core/CKTypes.h"
#include "platform/File.h"

#include <memory>
#include <optional>
#include <vector>

struct AVCodecContext;
struct AVFormatContext;
struct AVFrame;
struct AVIOContext;
struct AVPacket;
struct AVStream;

namespace platform
{

// The bytes of a film or a sound file, on disk or in memory. Copies share them, also between threads.
class MediaSource
{
public:
    bool Open(const std::filesystem::path& a_rPath, bool a_bInMemory = false);
    u64 GetSize() const { return m_ui64Size; }
    std::size_t Read(u64 a_ui64Offset, std::span<std::byte> a_aData) const;

private:
    std::shared_ptr<File> m_pFile;
    std::shared_ptr<std::vector<std::byte>> m_paBytes;
    u64 m_ui64Size = 0;
};

// The pictures or one sound track of a file in any format that FFmpeg reads, decoded frame by frame. The content tells
// the format, and can't make anything else be opened. Times are seconds from the beginning of the file.
class MediaTrack
{
public:
    enum class Kind : u8
    {
        Pictures,
        Sound,
    };

    MediaTrack();
    ~MediaTrack();
    MediaTrack(const MediaTrack&) = delete;
    MediaTrack& operator=(const MediaTrack&) = delete;

    // The number counts the file's tracks of that kind. False also when its first frame can't be decoded.
    bool Open(MediaSource a_Source, Kind a_eKind, u32 a_ui32Number = 0);
    u32 CountTracks(Kind a_eKind) const; // this is known of any file that could be read, also after a failed Open
    f64 GetDuration() const;             // 0: the file doesn't tell
    f64 GetFrameRate() const;            // of pictures; 0: the file doesn't tell

    // The frame that comes next, and when. Null after the last one.
    AVFrame* GetFrame() const { return m_bHasFrame ? m_pFrame : nullptr; }
    f64 GetFrameTime() const { return m_fFrameTime; }
    void Next();
    bool IsCutShort() const; // the frames have ended because the rest can't be read

    void Seek(f64 a_fTime);              // the next frame is one at that time or before, if there is one
    f64 FindKeyFrameTime(f64 a_fAround); // the nearest frame that needs no others; a Seek has to follow

private:
    bool Start();
    void Close();
    bool OpenFormat();
    bool OpenCodec();
    AVStream* FindStream(Kind a_eKind, u32 a_ui32Number) const;
    bool ReadPacket();
    bool SeekPacket(f64 a_fTime);
    std::optional<f64> ToTime(i64 a_i64Stamp, const AVStream& a_rStream) const;

    static int ReadBytes(void* a_pTrack, u8* a_pBytes, int a_i32Size);
    static i64 SeekBytes(void* a_pTrack, i64 a_i64Offset, int a_i32Whence);

    MediaSource m_Source;
    u64 m_ui64Position = 0;
    Kind m_eKind = Kind::Pictures;
    u32 m_ui32Number = 0;

    AVIOContext* m_pBytes = nullptr;
    AVFormatContext* m_pFormat = nullptr;
    AVStream* m_pStream = nullptr;
    AVCodecContext* m_pCodec = nullptr;
    AVPacket* m_pPacket;
    AVFrame* m_pFrame;

    bool m_bHasFrame = false;
    bool m_bReadError = false;
    f64 m_fFrameTime = 0.0;
    f64 m_fFrameEnd = 0.0; // the time of the next frame, if it bears none
    f64 m_fFirstTime = 0.0;
    f64 m_fReadUntil = 0.0; // the latest packet of any track
};

} // namespace platform
